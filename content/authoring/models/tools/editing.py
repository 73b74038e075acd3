"""Opens a mesh to those of Blender's commands that work only on what is being edited."""

import contextlib

import bpy


@contextlib.contextmanager
def edited(mesh):
    """All of it is selected. Whoever asks for the object removes it."""
    thing = bpy.data.objects.new("piece", mesh)
    bpy.context.collection.objects.link(thing)
    bpy.ops.object.select_all(action="DESELECT")
    thing.select_set(True)
    bpy.context.view_layer.objects.active = thing
    bpy.ops.object.mode_set(mode="EDIT")
    bpy.ops.mesh.select_all(action="SELECT")
    yield thing
    bpy.ops.object.mode_set(mode="OBJECT")

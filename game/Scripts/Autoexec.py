"""Runs first of all content, and stays: what must outlive a mission is imported here."""
import FontsAndIcons

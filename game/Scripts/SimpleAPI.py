"""Short commands for the console."""
import App

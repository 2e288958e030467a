/*
 * A button that stores the theme opposite to the one in effect.
 */
import { Moon, Sun } from 'lucide-react';
import { contrastTheme } from '../platform/contrast-theme';
import { effectiveTheme } from '../state/app-config';
import { configStore } from '../state/config-store';

/** Switches between the light and the dark theme, unless the system has a contrast theme. */
export function ThemeToggle() {
  const theme = configStore.useValue(({ config }) => effectiveTheme(config));
  // The hook above has to run before this return, since React needs the same hooks in each render.
  if (contrastTheme()) return null;
  const other = theme === 'dark' ? 'light' : 'dark';
  const title = `Switch to ${other} theme`;
  // The icon shows where a click leads: a sun while the theme is dark.
  const Icon = theme === 'dark' ? Sun : Moon;
  return (
    <button
      type="button"
      className="tb icon-only"
      title={title}
      aria-label={title}
      onClick={() => configStore.getState().update({ theme: other })}
    >
      <Icon size={16} aria-hidden />
    </button>
  );
}

/*
 * Builds commands that open the settings by writing a tab into the overlay store; the caller
 * chooses the tab, the label and the icon.
 */
import { Settings } from 'lucide-react';
import { overlayStore, type SettingsTab } from '../state/overlay-store';
import type { Command } from './command';

export const openSettings = openingSettings('interface', { label: 'Settings', icon: Settings });

/** Opens the settings at a tab. */
export function openingSettings(settingsTab: SettingsTab, face: Pick<Command, 'label' | 'icon'>): Command {
  return { ...face, action: 'Opening the settings', run: () => overlayStore.setState({ settingsTab }) };
}

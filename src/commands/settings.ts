import { Database, Mail, Plug, Settings, Users } from 'lucide-react';
import { overlayStore, type SettingsTab } from '../state/overlay-store';
import type { Command } from './command';

export const openSettings = openingSettings('interface', { label: 'Settings', icon: Settings });

export const openDataSettings = openingSettings('data', { label: 'Database…', icon: Database });

export const openP6Settings = openingSettings('p6', { label: 'P6 Connections…', icon: Plug });

export const openMailSettings = openingSettings('email', { label: 'Email (SMTP)…', icon: Mail });

export const openUserSettings = openingSettings('users', { label: 'Users…', icon: Users });

function openingSettings(settingsTab: SettingsTab, face: Pick<Command, 'label' | 'icon'>): Command {
  return { ...face, action: 'Opening the settings', run: () => overlayStore.setState({ settingsTab }) };
}

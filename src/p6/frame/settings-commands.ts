/*
 * Makes the commands that each open the settings at one section, named by the first argument, with
 * the label and icon for the menus.
 */
import { Database, Mail, Plug, Users } from 'lucide-react';
import { openingSettings } from '../../commands/settings';

export const openDataSettings = openingSettings('data', { label: 'Database…', icon: Database });

export const openP6Settings = openingSettings('p6', { label: 'P6 Connections…', icon: Plug });

export const openMailSettings = openingSettings('email', { label: 'Email (SMTP)…', icon: Mail });

export const openUserSettings = openingSettings('users', { label: 'Users…', icon: Users });

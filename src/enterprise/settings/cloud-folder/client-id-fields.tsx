/*
 * Shows the client id fields that a cloud provider needs, with a note on registering or signing
 * in. Two things decide which fields and note appear: the provider, and whether the desktop bridge
 * is there. Nothing is kept here; what is typed goes to the parent with the key it belongs to, and
 * comes back through the props.
 */
import { hasDesktopBridge } from '../../../platform/desktop';
import type { ClientIds } from '../../../state/cloud-clients';
import type { CloudProvider } from '../../../storage/cloud/cloud-client';
import { authRedirectUrl } from '../../../storage/cloud/drives/microsoft-sign-in';
import { Field, TextInput } from '../../../ui/controls/fields';

interface ClientIdFieldsProps {
  provider: CloudProvider;
  shown: ClientIds;
  /** The id in force, which may be one that is built in. */
  clientId: string;
  /**
   * The text arrives trimmed, and is empty when the field has been cleared.
   */
  onType: (key: keyof ClientIds, text: string) => void;
}

/** The fields that a provider needs where the application runs, with what there is to know about them. */
export function ClientIdFields({ provider, shown, clientId, onType }: ClientIdFieldsProps) {
  const note = noteOf(provider);
  return (
    <>
      <div className="settings-fields">
        {fieldsOf(provider).map(([key, label, placeholder]) => (
          <Field key={key} label={label}>
            <TextInput
              value={key === 'googleDesktopClientSecret' ? (shown[key] ?? '') : clientId}
              placeholder={placeholder}
              spellCheck={false}
              autoComplete="off"
              onChange={(text) => onType(key, text.trim())}
            />
          </Field>
        ))}
      </div>
      {note && <p className="settings-note">{note}</p>}
    </>
  );
}

function fieldsOf(provider: CloudProvider): [key: keyof ClientIds, label: string, placeholder: string][] {
  // OneDrive uses the same id in the browser and on the desktop; just the note on its redirect URI
  // differs.
  if (provider === 'onedrive') {
    return [['msClientId', 'Microsoft application (client) ID', '00000000-0000-0000-0000-000000000000']];
  }
  const googleId = '1234567890-abc.apps.googleusercontent.com';
  if (!hasDesktopBridge()) return [['googleClientId', 'Google OAuth client ID', googleId]];
  // The desktop has keys of its own, so typing here leaves the browser's Google id alone. The
  // secret is shown from the stored or typed value, while an id field shows the id in force.
  return [
    ['googleDesktopClientId', 'Google OAuth client ID (type: Desktop app)', googleId],
    ['googleDesktopClientSecret', 'Client secret of that Desktop client', 'GOCSPX-…'],
  ];
}

function noteOf(provider: CloudProvider): string | null {
  // In the browser, Google gets no note: null leaves the paragraph out.
  if (!hasDesktopBridge()) {
    return provider === 'onedrive' ? `Redirect URI to register (Single-page application): ${authRedirectUrl()}` : null;
  }
  return provider === 'onedrive'
    ? 'Redirect URI to register (Mobile and desktop applications): http://localhost — sign-in opens in your web browser.'
    : "Sign-in opens in your web browser. Google treats a Desktop client's secret as public; it only identifies the app.";
}

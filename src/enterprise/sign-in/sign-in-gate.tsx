import { type ReactNode, Suspense, useState } from 'react';
import { signInStorageKey } from '../../interchange/team/sign-in-gate';
import { readStoredText, writeStoredText } from '../../platform/local-storage';
import { ErrorBoundary } from '../../ui/error-boundary';
import { latePart } from '../../ui/late-part';

/** The SHA-256 of "user:password", a setting of the build; without one there is no gate. */
const signInDigest: string = import.meta.env.VITE_SIGN_IN_DIGEST ?? '';
const signInFormNote: string = import.meta.env.VITE_SIGN_IN_FORM_NOTE ?? '';

// Written so, a build without a digest leaves the page out.
const SignInPage = signInDigest ? latePart(async () => (await import('./sign-in-page')).SignInPage) : null;

/**
 * Keeps a public demonstration closed until the user name and password of the build are typed. It protects nothing:
 * anybody can read the digest in the page's script.
 */
export function SignInGate({ children }: { children: ReactNode }) {
  const [isOpen, setIsOpen] = useState(() => readStoredText(signInStorageKey) === signInDigest);
  if (isOpen || !SignInPage) return children;
  const open = () => {
    writeStoredText(signInStorageKey, signInDigest);
    setIsOpen(true);
  };
  return (
    <ErrorBoundary failure={notLoaded}>
      <Suspense>
        <SignInPage digest={signInDigest} note={signInFormNote} onSignedIn={open} />
      </Suspense>
    </ErrorBoundary>
  );
}

function notLoaded({ message }: Error): ReactNode {
  return (
    <p className="failed-pane" role="alert">
      {message}
    </p>
  );
}

import { lazy, type ReactNode, Suspense, useState } from 'react';
import { signInStorageKey } from '../../interchange/team/sign-in-gate';
import { readStoredText, writeStoredText } from '../../platform/local-storage';

/** The SHA-256 of "user:password", a setting of the build; without one there is no gate. */
const signInDigest: string = import.meta.env.VITE_SIGN_IN_DIGEST ?? '';
const signInFormNote: string = import.meta.env.VITE_SIGN_IN_FORM_NOTE ?? '';

// Written so, a build without a digest leaves the page out.
const SignInPage = signInDigest ? lazy(loadPage) : null;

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
    <Suspense>
      <SignInPage digest={signInDigest} note={signInFormNote} onSignedIn={open} />
    </Suspense>
  );
}

function loadPage() {
  return import('./sign-in-page').then(
    (page) => ({ default: page.SignInPage }),
    () => ({ default: NotLoaded }),
  );
}

function NotLoaded() {
  return (
    <p className="failed-pane" role="alert">
      The sign-in page could not be loaded. Check the connection and reload the page.
    </p>
  );
}

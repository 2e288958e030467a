/*
 * Shows what the application offers beside a form for a user name and a password. On submit,
 * `SignInForm` makes the digest of the typed pair and compares it with the `digest` it was given,
 * without asking a server. Equal digests lead to `onSignedIn`; anything else throws inside the
 * action, whose message then appears above the button.
 */
import { Box, ChartGantt, LayoutDashboard } from 'lucide-react';
import { type SubmitEvent, useState } from 'react';
import { Logo } from '../../panes/brand';
import { Field, TextInput } from '../../ui/controls/fields';
import { ActionMessage, useAction } from '../../ui/use-action';
import { digestOfPair } from './digest';
import './sign-in-page.css';

interface SignInProps {
  /** That of the one pair which is right. */
  digest: string;
  /**
   * When empty, the paragraph below the button is left out.
   */
  note: string;
  onSignedIn: () => void;
}

/**
 * Relative to the page, so the picture is also found when the application lies in a subfolder.
 */
const assetBasePath = './';

/**
 * The text also serves as the React key of its list item, so no two may be alike.
 */
const offers = [
  { icon: ChartGantt, text: 'Primavera P6 and Microsoft Project layouts, with CPM scheduling' },
  { icon: Box, text: 'Link the schedule to the IFC model and play the sequence day by day' },
  { icon: LayoutDashboard, text: 'Dashboards, reports and earned value from the same data' },
];

/** What a closed gate shows: what the application is, and the form. */
export function SignInPage(props: SignInProps) {
  return (
    <main className="sign-in">
      <section className="sign-in-brand" aria-label="Vantrel 4D">
        <img src={`${assetBasePath}vantrel-lockup-dark.png`} alt="Vantrel 4D" width={250} height={60} />
        <h1>Planning and 4D simulation for construction projects</h1>
        <ul>
          {offers.map(({ icon: Icon, text }) => (
            <li key={text}>
              <Icon size={18} aria-hidden />
              {text}
            </li>
          ))}
        </ul>
      </section>
      <SignInForm {...props} />
    </main>
  );
}

function SignInForm({ digest, note, onSignedIn }: SignInProps) {
  const [pair, setPair] = useState({ user: '', password: '' });
  // True from the first change after a submit until the next submit. Meanwhile the message is
  // hidden, as it speaks of a pair that is no longer in the fields.
  const [isEdited, setIsEdited] = useState(false);
  const action = useAction();
  const edit = (change: Partial<typeof pair>) => {
    setPair({ ...pair, ...change });
    setIsEdited(true);
  };
  const submit = (event: SubmitEvent) => {
    // Otherwise the browser would send the form itself and load the page anew.
    event.preventDefault();
    // Reset even if the pair is the same as before, so that the outcome of this attempt can be
    // seen.
    setIsEdited(false);
    void action.run(async () => {
      // On a page without `crypto.subtle` this throws, and that message is shown in the same place
      // as the one for a wrong pair.
      const typed = await digestOfPair(pair.user, pair.password);
      // One digest covers both fields, so it cannot be told which of them is wrong.
      if (typed !== digest) throw new Error('The user name or password is not correct.');
      onSignedIn();
    });
  };
  return (
    <form className="sign-in-form" onSubmit={submit}>
      <Logo name="nemarin-labs" alt="Nemarin Labs" width={155} height={30} />
      <header>
        <h2>Sign in to Vantrel 4D</h2>
        <p className="muted">Web demo. Your schedules stay in this browser.</p>
      </header>
      <Field label="User name">
        <TextInput
          name="username"
          autoComplete="username"
          autoCapitalize="none"
          spellCheck={false}
          autoFocus
          value={pair.user}
          onChange={(user) => edit({ user })}
        />
      </Field>
      <Field label="Password">
        <TextInput
          type="password"
          name="password"
          autoComplete="current-password"
          value={pair.password}
          onChange={(password) => edit({ password })}
        />
      </Field>
      {!isEdited && <ActionMessage action={action} />}
      <button type="submit" className="tb primary" disabled={action.busy || !pair.user || !pair.password}>
        Sign in
      </button>
      {note && <p className="sign-in-note muted">{note}</p>}
    </form>
  );
}

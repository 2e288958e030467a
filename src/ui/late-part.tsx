import { type ComponentType, lazy } from 'react';

/** What has a part loaded anew, by the error with which loading it has ended. */
const renewals = new WeakMap<object, () => void>();

/**
 * A component whose code is loaded when it is first drawn. React remembers a failure for good; here it is forgotten as
 * soon as an `ErrorBoundary` shows it, so each later attempt loads anew. Firefox and Safari themselves remember files that
 * were missing, until the page is reloaded.
 */
export function latePart<Props extends object>(load: () => Promise<ComponentType<Props>>): ComponentType<Props> {
  const begin = () =>
    lazy(async () => {
      try {
        return { default: await load() };
      } catch (error) {
        renewals.set(error as object, () => {
          Part = begin();
        });
        throw error;
      }
    });
  let Part: ComponentType<Props> = begin();
  return (props) => <Part {...props} />;
}

/** To be told once a failure is on the screen. Earlier, React would draw the part again, and load it again and again. */
export function forgetFailure(error: object): void {
  renewals.get(error)?.();
}

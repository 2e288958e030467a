import { aText, oneOf, recordOf } from '../../basics/shapes';

export const roles = ['admin', 'planner', 'viewer'] as const;

export type AccountRole = (typeof roles)[number];

export interface SignedInUser {
  email: string;
  name: string;
  role: AccountRole;
}

export const aSignedInUser = recordOf<SignedInUser>({ email: aText, name: aText, role: oneOf(roles) }, [
  'email',
  'name',
  'role',
]);

/** What a Vantrel Server tells anybody. */
export interface ServerStatus {
  /** It has no accounts yet. */
  needsSetup: boolean;
  /** It can print reports as PDF. */
  pdf: boolean;
}

/** The answer to a sign-in. */
export interface ServerSession {
  token: string;
  user: SignedInUser;
}

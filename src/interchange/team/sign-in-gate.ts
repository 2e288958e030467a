/** Where a browser keeps the digest under which it has passed the sign-in of a demonstration. */
export const signInStorageKey = 'vantrel.login.v1';

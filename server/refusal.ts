/** Ends a request with a status and a sentence for the user. Whatever else is thrown is the server's own failure. */
export class Refusal extends Error {
  readonly status: number;
  /** Further fields of the answer. */
  readonly details: object;

  constructor(status: number, sentence: string, details = {}) {
    super(sentence);
    this.status = status;
    this.details = details;
  }
}

/** What anybody is told of a fault of the server itself; its log says more. */
export const ownFailure = 'The Vantrel Server failed. Try again, or have its log looked at.';

/** A refusal in the form in which the organisation words all of them: a list with one code and message. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }

  get body() {
    return [{ errorCode: this.code, message: this.message }];
  }
}

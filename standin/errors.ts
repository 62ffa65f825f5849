/** A refusal in the form in which the organisation words all of them: a list with one code and message. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }

  get body(): unknown {
    return [{ errorCode: this.code, message: this.message }];
  }
}

/** A refusal of which the client reads the bare text. */
export class TextRefusal extends Refusal {
  constructor(message: string) {
    super(400, '', message);
  }

  override get body(): string {
    return this.message;
  }
}

export function refuse(message: string): never {
  throw new Refusal(400, 'INVALID_INPUT', message);
}

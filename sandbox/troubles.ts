/** What a test can have happen to one request. */
export interface Trouble {
  readonly delayMs?: number;
  /** Says this instead of asking the endpoint, with the code -1 or the one given. */
  readonly refuse?: string;
  readonly code?: number;
  /** The server never hears of the request. */
  readonly loseRequest?: boolean;
  /** The server does its part, but the answer gets lost. */
  readonly loseReply?: boolean;
  /** The server does its part and then never says a word. */
  readonly silent?: boolean;
  /** Answers this instead of JSON. */
  readonly body?: string;
  /** Answers with this HTTP status. */
  readonly status?: number;
  /** The server does its part, and answers when the test lets it. */
  readonly held?: Held;
}

/** A request that a test keeps without an answer. */
export class Held {
  isDone!: () => void;
  answer!: () => void;
  /** Settles when the server has done its part. */
  readonly done = new Promise<void>((over) => (this.isDone = over));
  readonly answered = new Promise<void>((over) => (this.answer = over));
}

/** The troubles that wait for the requests of each path. */
export class Troubles {
  private readonly waiting = new Map<string, Trouble[]>();

  add(path: string, troubles: readonly Trouble[]): void {
    this.waiting.set(path, [...(this.waiting.get(path) ?? []), ...troubles]);
  }

  take(path: string): Trouble {
    return this.waiting.get(path)?.shift() ?? {};
  }
}

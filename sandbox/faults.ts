/** What a test can have happen to one request. */
export interface Fault {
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
  readonly held?: HeldReply;
}

/** A request that a test keeps without an answer. */
export class HeldReply {
  isDone!: () => void;
  release!: () => void;
  /** Settles when the server has done its part. */
  readonly done = new Promise<void>((over) => (this.isDone = over));
  readonly released = new Promise<void>((over) => (this.release = over));
}

/** The faults that wait for the requests of each path. */
export class Faults {
  private readonly waiting = new Map<string, Fault[]>();

  add(path: string, faults: readonly Fault[]): void {
    this.waiting.set(path, [...(this.waiting.get(path) ?? []), ...faults]);
  }

  take(path: string): Fault {
    return this.waiting.get(path)?.shift() ?? {};
  }
}

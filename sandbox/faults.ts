/** A fault that a test injects into one request. */
export interface Fault {
  readonly delayMs?: number;
  /** Refuses the request with this message, without calling the endpoint. The code is `code`, by default -1. */
  readonly refuse?: string;
  readonly code?: number;
  /** Closes the connection before the server handles the request. */
  readonly loseRequest?: boolean;
  /** Handles the request, but closes the connection without a reply. */
  readonly loseReply?: boolean;
  /** Handles the request, but never replies and keeps the connection open. */
  readonly silent?: boolean;
  /** Replies with this text instead of JSON. */
  readonly body?: string;
  /** Replies with this HTTP status. */
  readonly status?: number;
  /** Handles the request, but delays the reply until the test calls `release()`. */
  readonly held?: HeldReply;
}

/** A reply that is delayed until a test releases it. */
export class HeldReply {
  isDone!: () => void;
  release!: () => void;
  /** Resolves when the server has handled the request. */
  readonly done = new Promise<void>((over) => (this.isDone = over));
  readonly released = new Promise<void>((over) => (this.release = over));
}

/** The faults for the next requests, by path. */
export class Faults {
  private readonly waiting = new Map<string, Fault[]>();

  add(path: string, faults: readonly Fault[]): void {
    this.waiting.set(path, [...(this.waiting.get(path) ?? []), ...faults]);
  }

  take(path: string): Fault {
    return this.waiting.get(path)?.shift() ?? {};
  }
}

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
  /** The answer comes only after that to the next request of the path. */
  readonly afterNext?: boolean;
}

/** The troubles that wait for the requests of each path. */
export class Troubles {
  private readonly waiting = new Map<string, Trouble[]>();
  private readonly held = new Map<string, (() => void)[]>();

  add(path: string, troubles: readonly Trouble[]): void {
    this.waiting.set(path, [...(this.waiting.get(path) ?? []), ...troubles]);
  }

  take(path: string): Trouble {
    return this.waiting.get(path)?.shift() ?? {};
  }

  /** Settles when another request of the path has been answered. */
  afterNext(path: string): Promise<void> {
    return new Promise((answered) => {
      this.held.set(path, [...(this.held.get(path) ?? []), answered]);
    });
  }

  answered(path: string): void {
    const held = this.held.get(path) ?? [];
    this.held.delete(path);
    for (const answer of held) answer();
  }
}

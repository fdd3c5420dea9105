import { randomUUID } from 'node:crypto';
import type { Account } from './accounts';

/** With such a token an account signs in on the web-socket. */
export class MessageTokens {
  private readonly holders = new Map<unknown, Account>();
  /** The successor of a token that is over; empty when the app has to ask for one. */
  private readonly over = new Map<unknown, string>();

  issue(account: Account): string {
    const token = randomUUID();
    this.holders.set(token, account);
    return token;
  }

  holder(token: unknown): Account | undefined {
    return this.holders.get(token);
  }

  end(token: unknown): void {
    this.holders.delete(token);
    this.over.delete(token);
  }

  /** Wants every token renewed, with or without telling the new one at once. */
  expire(successors = true): void {
    const holders = [...this.holders];
    this.holders.clear();
    for (const [token, account] of holders) this.over.set(token, successors ? this.issue(account) : '');
  }

  /** What the owner of a token that is over gets to hear. */
  renewal(token: unknown): { readonly xxtoken?: string } | undefined {
    const successor = this.over.get(token);
    if (successor === undefined) return undefined;
    return successor ? { xxtoken: successor } : {};
  }
}

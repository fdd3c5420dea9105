import { randomUUID } from 'node:crypto';
import type { Account } from './accounts';

/** The tokens with which accounts sign in on the WebSocket. */
export class MessageTokens {
  private readonly holders = new Map<unknown, Account>();
  /**
   * Expired tokens, each with the token that replaces it. An empty text means that the app has to request a new token.
   */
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

  /**
   * Expires all tokens. By default, the refusal of an expired token contains the new token. Without `successors`, the
   * app has to request a new token.
   */
  expire(successors = true): void {
    const holders = [...this.holders];
    this.holders.clear();
    for (const [token, account] of holders) this.over.set(token, successors ? this.issue(account) : '');
  }

  /** Returns the fields that the refusal of an expired token contains. Undefined if the token hasn't expired. */
  renewal(token: unknown): { readonly xxtoken?: string } | undefined {
    const successor = this.over.get(token);
    if (successor === undefined) return undefined;
    return successor ? { xxtoken: successor } : {};
  }
}

import { Resource } from './resource';
import { derived, state } from './state';

/**
 * A record of the server that the user changes and sends as a whole: what was loaded, with what was changed over it. There
 * is nothing to send before it is here, and a load that comes late leaves what the user has changed.
 *
 *     readonly profile = new Draft({ load: getProfile });
 *     <FieldRow of={logic.profile} field="nickname" … />
 *     const { current } = this.profile;
 *     if (current) this.profile.markSaved(await saveProfile(current) && current);
 */
export class Draft<Value extends object> extends Resource<Value> {
  @state private accessor changes: Partial<Value> = {};

  /** As the user wants it; nothing until it is known. */
  @derived get current(): Value | undefined {
    return this.value && { ...this.value, ...this.changes };
  }

  change(change: Partial<Value>): void {
    this.changes = { ...this.changes, ...change };
  }

  /** It had a value, and the user has left none: of an amount, the server would make a 0 that nobody has typed. */
  isEmptied(key: keyof Value): boolean {
    return !this.current?.[key] && !!this.value?.[key];
  }

  /** The server has taken what was sent; what the user has changed since stays changed. */
  markSaved(sent: Value): void {
    const left = Object.entries(this.changes).filter(([key, value]) => sent[key as keyof Value] !== value);
    this.value = sent;
    this.changes = Object.fromEntries(left) as Partial<Value>;
  }

  /** Back to what the server has. */
  reset(): void {
    this.changes = {};
  }
}

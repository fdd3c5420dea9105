import { Resource } from './resource';
import { derived, state } from './state';

/**
 * A record that the user edits, and that is sent to the server as a whole. It consists of the loaded value and the
 * user's changes. Nothing can be sent before the value is loaded. If the value loads after the user has changed a
 * field, the change stays.
 *
 *     readonly profile = new Draft({ load: getProfile });
 *     <FieldRow of={logic.profile} field="nickname" … />
 *     const { current } = this.profile;
 *     if (current) this.profile.markSaved(await saveProfile(current) && current);
 */
export class Draft<Value extends object> extends Resource<Value> {
  @state private accessor changes: Partial<Value> = {};

  /** The value with the user's changes. Undefined until the value is loaded. */
  @derived get current(): Value | undefined {
    return this.value && { ...this.value, ...this.changes };
  }

  change(change: Partial<Value>): void {
    this.changes = { ...this.changes, ...change };
  }

  /** Called after the server has accepted `sent`. Changes that the user has made since then are kept. */
  markSaved(sent: Value): void {
    const left = Object.entries(this.changes).filter(([key, value]) => sent[key as keyof Value] !== value);
    this.value = sent;
    this.changes = Object.fromEntries(left) as Partial<Value>;
  }

  /** Discards the user's changes. */
  reset(): void {
    this.changes = {};
  }
}

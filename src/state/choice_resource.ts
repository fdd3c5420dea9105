import type { Choice } from '#/base/record';
import { Resource } from './resource';
import { derived, state } from './state';

/**
 * Choices that the server names, of which the first is taken until the user takes another. It stays when they are loaded
 * anew, whatever comes first by then. When it is gone, the user has to choose again: nobody has agreed to the next one.
 */
export class ChoiceResource extends Resource<readonly Choice[]> {
  @state private accessor taken: string | undefined = undefined;

  @derived get selected(): Choice | undefined {
    const { taken } = this;
    return taken === undefined ? this.value?.[0] : this.value?.find(({ value }) => value === taken);
  }

  select(value: string): void {
    this.taken = value;
  }

  protected override loadAll(): Promise<void> {
    this.taken = this.selected?.value ?? this.taken;
    return super.loadAll();
  }
}

import type { Choice } from '#/base/record';
import { Resource } from './resource';
import { derived, state } from './state';

/**
 * Choices from the server. The first one is selected until the user selects another.
 *
 * A reload keeps the selected choice, even if another one is now the first. If the selected choice no longer exists,
 * nothing is selected: the user hasn't agreed to any other choice.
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

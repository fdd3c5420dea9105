import { useState } from 'preact/hooks';
import type { TicketType, TicketTypeGroup } from '#/api/help';
import { t, tServer } from '#/base/i18n';
import { Column, RadioGroup, showSheet, SideMenu } from '#/ui';

interface TypesProps {
  readonly groups: readonly TicketTypeGroup[];
  readonly chosen?: string;
  readonly close: (type: TicketType) => void;
}

function Types({ groups, chosen, close }: TypesProps) {
  const first = groups.findIndex(({ subCategories }) => subCategories.some(({ name }) => name === chosen));
  const [at, show] = useState(Math.max(0, first));
  const types = groups[at]!.subCategories;
  return (
    <SideMenu of={groups.map(({ name }) => ({ name: tServer(name) }))} chosen={at} onChoose={show}>
      <Column padding={[0, 16]}>
        <RadioGroup
          variant="rows"
          choices={types.map(({ name }) => ({ value: name, label: tServer(name) }))}
          value={chosen}
          onChoose={(name) => close(types.find((type) => type.name === name)!)}
        />
      </Column>
    </SideMenu>
  );
}

/** Lets the user choose the type of a ticket. Returns undefined if the user closes the sheet. */
export const chooseTicketType = (
  groups: readonly TicketTypeGroup[],
  chosen?: string,
): Promise<TicketType | undefined> =>
  showSheet<TicketType>(t('工单类型'), (close) => <Types {...{ groups, chosen, close }} />);

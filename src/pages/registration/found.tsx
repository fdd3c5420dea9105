import { isPending } from '#/state';
import { SwipeToRemove, useCompact } from '#/ui';
import { FoundNameRow } from './found_name_row';
import type { FoundName, FoundNames } from './found_names';

interface FoundProps {
  readonly of: FoundNames;
  readonly name: FoundName;
}

export function Found({ of: found, name }: FoundProps) {
  const short = useCompact();
  const { item } = name;
  const row = (
    <FoundNameRow
      of={found.all}
      row={name}
      domain={item.ym}
      status={found.statusOf(name)}
      asking={isPending(name)}
      why={found.reasonOf(name)}
      onAskAgain={() => found.askAgain(name)}
    />
  );
  if (!short) return row;
  // In the sheet of selected names, swiping a row removes the name from the selection.
  return <SwipeToRemove onRemove={() => found.all.selection.toggle(name)}>{row}</SwipeToRemove>;
}

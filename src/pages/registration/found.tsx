import { t } from '#/base/texts';
import { isUnderWay } from '#/state';
import { PushedAside, useShort } from '#/ui';
import { FoundNameRow } from './found_name_row';
import type { FoundName, FoundNames } from './found_names';

interface FoundProps {
  readonly of: FoundNames;
  readonly name: FoundName;
}

export function Found({ of: found, name }: FoundProps) {
  const short = useShort();
  const { item, failure } = name;
  const row = (
    <FoundNameRow
      of={found.all}
      row={name}
      domain={item.ym}
      status={found.statusOf(name)}
      asking={isUnderWay(name)}
      why={failure?.message || t('查询失败')}
      onAskAgain={() => found.askAgain(name)}
    />
  );
  if (!short) return row;
  // Among the chosen ones, a row can be pushed aside and out.
  return <PushedAside onRemove={() => found.all.ticks.toggle(name)}>{row}</PushedAside>;
}

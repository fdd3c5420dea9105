import { useState } from 'preact/hooks';
import { getGroupNames } from '#/api/portfolio/groups';
import { t } from '#/base/texts';
import { groupsChanged } from '#/base/topics';
import { Loaded } from '#/state';
import { Bottom, Button, Card, Check, FormRow, Frame, showLayer } from '#/ui';

type Names = ReadonlyMap<string, string>;

/** The names of the account's groups by their ids. */
export const groupNames = (): Loaded<Names> => new Loaded({ load: getGroupNames, reloadOn: [groupsChanged] });

/** The ids of a listing's groups, as its record has them. */
export const groupIdsOf = (zuid: string): readonly string[] =>
  zuid.split(/[|,]/).flatMap((id) => id.trim() || []);

export const showGroups = (ids: readonly string[], names: Names | undefined): string =>
  ids.flatMap((id) => names?.get(id.trim()) || []).join('、') || '--';

interface GroupsProps {
  readonly names: Names;
  readonly first: readonly string[];
  readonly close: (chosen?: readonly string[]) => void;
}

/** Lets the user choose any of the groups; nothing when that is left. */
export const askGroups = (names: Names, first: readonly string[]): Promise<readonly string[] | undefined> =>
  showLayer<readonly string[]>('sheet', (close) => <Groups {...{ names, first, close }} />);

function Groups({ names, first, close }: GroupsProps) {
  const [chosen, choose] = useState(first);
  const toggle = (id: string) =>
    choose(chosen.includes(id) ? chosen.filter((other) => other !== id) : [...chosen, id]);
  return (
    <Frame
      title={t('选择分组')}
      ground
      onClose={() => close()}
      bottom={
        <Bottom>
          <Button wide onTap={() => close(chosen)}>
            {t('确认')}
          </Button>
        </Bottom>
      }
    >
      <Card>
        {[...names].map(([id, name]) => (
          <FormRow key={id} name={name}>
            <Check on={chosen.includes(id)} onTap={() => toggle(id)} label={name} />
          </FormRow>
        ))}
      </Card>
    </Frame>
  );
}

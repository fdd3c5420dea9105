import { useState } from 'preact/hooks';
import { getGroupNames } from '#/api/portfolio/groups';
import { t } from '#/base/i18n';
import { groupsChanged } from '#/base/topics';
import { Resource } from '#/state';
import { Button, Card, Checkbox, DialogFrame, Footer, FormRow, showModal } from '#/ui';

type Names = ReadonlyMap<string, string>;

/** Loads the names of the account's groups, by their ids. */
export const groupNames = (): Resource<Names> =>
  new Resource({ load: getGroupNames, reloadOn: [groupsChanged] });

/** Returns the group ids in the field `zuid` of a listing. */
export const groupIdsOf = (zuid: string): readonly string[] =>
  zuid.split(/[|,]/).flatMap((id) => id.trim() || []);

export const showGroups = (ids: readonly string[], names: Names | undefined): string =>
  ids.flatMap((id) => names?.get(id.trim()) || []).join('、') || '--';

interface GroupsProps {
  readonly names: Names;
  readonly first: readonly string[];
  readonly close: (selected?: readonly string[]) => void;
}

/** Lets the user choose any number of groups. Returns undefined if the user closes the dialog. */
export const askGroups = (names: Names, first: readonly string[]): Promise<readonly string[] | undefined> =>
  showModal<readonly string[]>('sheet', (close) => <Groups {...{ names, first, close }} />);

function Groups({ names, first, close }: GroupsProps) {
  const [selected, choose] = useState(first);
  const toggle = (id: string) =>
    choose(selected.includes(id) ? selected.filter((other) => other !== id) : [...selected, id]);
  return (
    <DialogFrame
      title={t('选择分组')}
      ground
      onClose={() => close()}
      bottom={
        <Footer>
          <Button wide onTap={() => close(selected)}>
            {t('确认')}
          </Button>
        </Footer>
      }
    >
      <Card>
        {[...names].map(([id, name]) => (
          <FormRow key={id} label={name}>
            <Checkbox checked={selected.includes(id)} onTap={() => toggle(id)} label={name} />
          </FormRow>
        ))}
      </Card>
    </DialogFrame>
  );
}

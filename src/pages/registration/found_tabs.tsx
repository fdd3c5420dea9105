import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Dropdown, FloatingFilter, LastRow, List, Row, showPanel, TabPanels, Text } from '#/ui';
import { SelectedTotal } from '#/views/selected_total';
import { FilterSuffix } from './filter_suffix';
import { Found } from './found';
import { type FoundName, type FoundNames, FREE, KINDS } from './found_names';
import { SORTS } from './orders';

interface FoundTabsProps {
  readonly of: FoundNames;
  readonly onRegister: (domains: readonly string[]) => unknown;
}

/** The names that were found: one tab with all names, and one for each kind. */
export function FoundTabs({ of: found, onRegister }: FoundTabsProps) {
  const [chosen, choose] = useState(0);
  const tabs = [
    { title: t('全部'), list: found.all, hasFree: true },
    ...found.kinds.map((kind) => ({
      title: t(KINDS[kind]!),
      list: found.partOf(kind),
      hasFree: kind === FREE,
    })),
  ];
  const batch = {
    text: t('批量注册'),
    onTap: (names: readonly FoundName[]) => onRegister(names.map(({ item }) => item.ym)),
    loading: found.isAsking,
    middle: <SelectedTotal of={found.total} />,
  };
  return (
    <>
      <TabPanels
        grows
        packed
        titles={tabs.map(({ title, list }) => `${title} ${list.rows.length}`)}
        chosen={chosen}
        onChoose={choose}
        panel={(at) => (
          <>
            <Head of={found} />
            <List
              key={found.order} // a new sort order starts at the top of the list
              of={tabs[at]!.list}
              row={(name) => {
                const row = <Found of={found} name={name} />;
                return name === tabs[at]!.list.rows.at(-1) ? <LastRow>{row}</LastRow> : row;
              }}
              batch={tabs[at]!.hasFree ? batch : undefined}
            />
          </>
        )}
      />
      {found.all.rows.length > 0 && (
        <FloatingFilter onTap={() => showPanel((close) => <FilterSuffix of={found} onClose={close} />)} />
      )}
    </>
  );
}

const Head = ({ of: found }: { readonly of: FoundNames }) => (
  <Row justify="space-between" padding={[0, 16]}>
    <Text size={12} tone="subtitle">
      {t('域名')}
    </Text>
    <Dropdown
      text={t('价格排序')}
      choices={SORTS}
      value={found.order}
      onChoose={(order) => found.sort(order)}
      loading={found.isAsking}
    />
  </Row>
);

/*
 * Shows smaller list parts: the controls that narrow a list, its empty and failed states, and a
 * ranking with a log. Narrowing holds real state for folding and for the area code, while its list
 * loads no rows. The domain names are shared by the chips and the ranking.
 */
import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { PagedList } from '#/state';
import {
  ActiveFilters,
  Chip,
  Chips,
  ChipSection,
  Column,
  DropdownButton,
  ExpandChip,
  Link,
  ListSearchField,
  LoadFailed,
  LogBox,
  NoData,
  Page,
  PhoneArea,
  Rank,
  RankCard,
  Row,
  Text,
} from '#/ui';
import { nothing } from './nothing';

const NAMES = ['lanhai.example', 'haibin.example', '8848.example', 'cha.example'];
/**
 * The text doubles as the key, so two conditions with the same text would clash.
 */
const CONDITIONS = ['后缀：com', '长度：4', '到期时间：30天内'].map((text) => ({ key: text, text }));

/** The controls that filter a list, and show its current filters. */
export function Narrowing() {
  const [folded, fold] = useState(true);
  const [area, setArea] = useState('+86');
  // The initializer function runs on the first render only, so the same list survives later
  // renders. Passing `new PagedList(...)` directly would build a spare list each time.
  const [list] = useState(
    () => new PagedList<string, string>({ load: async () => ({ rows: [] }), key: String, query: '' }),
  );
  return (
    <Page title={<ListSearchField kind="text" of={list} placeholder={t('请输入您要查询的问题')} />}>
      <ActiveFilters of={CONDITIONS} onRemove={nothing} onReset={nothing} />
      <Column gap={12} padding={16}>
        <Row justify="space-between">
          <PhoneArea value={area} onChoose={setArea} />
          <DropdownButton text={t('筛选')} width="auto" panel={() => <Text>{t('暂无数据')}</Text>} />
        </Row>
        <ChipSection title={t('最近浏览')} end={<Link onTap={nothing}>{t('清空')}</Link>}>
          <Chips>
            {NAMES.slice(0, folded ? 2 : 4).map((name) => (
              <Chip key={name} onTap={nothing}>
                {name}
              </Chip>
            ))}
            <ExpandChip folded={folded} onTap={() => fold(!folded)} />
          </Chips>
        </ChipSection>
      </Column>
    </Page>
  );
}

export const EmptyStates = () => (
  <Page title={t('暂无数据')}>
    <NoData />
    <LoadFailed onRetry={nothing} />
  </Page>
);

/**
 * The figure at the end falls as the place rises: places 0 to 3 give 12, 11, 10 and 9. The names
 * serve as keys and must stay unique.
 */
export const Ranking = () => (
  <Page title={t('竞价大厅')}>
    <RankCard title={t('好米榜')}>
      {NAMES.map((name, place) => (
        <Rank key={name} place={place} title={name} end={`${12 - place}`} onTap={nothing} />
      ))}
    </RankCard>
    <LogBox text={'WebSocket\n'.repeat(9)} />
  </Page>
);

/*
 * Shows domain and record data as cards and as rows. Each component builds a PagedList from
 * constant rows and hands it to each card or row as `of`, together with the `row` it stands for.
 * The page maps over the constants itself instead of using a List, so the list supplies only what
 * the cards read from it. Both must therefore come from the same array.
 */
import { useMemo } from 'preact/hooks';
import { t } from '#/base/texts';
import { PagedList } from '#/state';
import { DomainRow, Page, RecordCard, Tag, Text } from '#/ui';
import { icRemarkEdit } from '#/ui/pictures';
import { nothing } from './nothing';

/**
 * One running and one paused record. The first has an empty rank and the second a long value, so
 * the facts are drawn with both.
 */
const RECORDS = [
  { host: 'www', type: 'A', value: '203.0.113.10', rank: '', runs: true },
  { host: '_verify', type: 'TXT', value: 'site-check=9f2c61d07a4be35518ac-2026', rank: '10', runs: false },
];

/**
 * `host` is both the component key and the list key, so it must be unique. `runs` picks the text
 * and tone of the state together. The last card stands outside the list: it passes no `of` or
 * `row`, takes a domain instead of a title, and gives its state as a Tag element instead of a text
 * and tone.
 */
export function Cards() {
  const records = useMemo(() => new PagedList({ rows: RECORDS, key: ({ host }) => host }), []);
  return (
    <Page title="lanhai.example">
      {RECORDS.map((row) => (
        <RecordCard
          key={row.host}
          of={records}
          row={row}
          title={
            <>
              {t('主机记录')}：
              <Text size={15} face="names" bold>
                {row.host}
              </Text>
            </>
          }
          state={row.runs ? { text: t('正常'), tone: 'success' } : { text: t('暂停'), tone: 'warning' }}
          facts={[
            { name: t('记录类型'), value: row.type },
            { name: t('记录值'), value: row.value },
            { name: t('优先级'), value: row.rank },
            { name: t('线路类型'), value: t('默认') },
          ]}
          actions={[
            { text: t('修改'), picture: icRemarkEdit, onTap: nothing },
            { text: t('暂停'), strong: true, onTap: nothing },
            { text: t('删除'), onTap: nothing },
          ]}
        />
      ))}
      <RecordCard
        domain="international-logistics-platform.example"
        onTap={nothing}
        state={<Tag tone="link">{t('出售中')}</Tag>}
        facts={[{ name: t('更新时间'), value: '2026-12-31 10:26', wide: true }]}
        actions={[
          { text: t('删除'), onTap: nothing },
          { text: t('重试'), strong: true, onTap: nothing },
        ]}
      />
    </Page>
  );
}

/**
 * `as const` keeps each tone as a literal that Tag can accept, and each state as a literal text
 * for `t`. The second entry has an empty note, which changes how its row is drawn.
 */
const DOMAINS = [
  { name: 'lanhai', note: '主站', date: '2027-03-18', tone: 'success', state: '正常' },
  { name: '1688cha', note: '', date: '2027-01-09', tone: 'warning', state: '即将到期' },
  { name: 'xn--fiq228c', note: '客户王总，报价八万', date: '2027-06-30', tone: 'link', state: '出售中' },
  { name: 'international-logistics', note: '物流站群', date: '2028-11-02', tone: 'error', state: '已到期' },
] as const;

export function Rows() {
  // The key is the bare name, without the '.example' that is added for display.
  const domains = useMemo(() => new PagedList({ rows: DOMAINS, key: ({ name }) => name }), []);
  // Only a row with an empty note gets a fact line, so 1688cha shows its date there as well as at
  // the end. The other three pass an empty array.
  return (
    <Page title={t('我的域名')}>
      {DOMAINS.map((row) => (
        <DomainRow
          key={row.name}
          of={domains}
          row={row}
          domain={`${row.name}.example`}
          note={row.note}
          end={row.date}
          onTap={nothing}
          facts={row.note === '' ? [{ name: t('更新时间'), value: row.date }] : []}
        >
          <Tag tone={row.tone}>{t(row.state)}</Tag>
          <Tag>{t('保')}</Tag>
        </DomainRow>
      ))}
    </Page>
  );
}

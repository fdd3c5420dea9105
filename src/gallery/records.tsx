import { useState } from 'preact/hooks';
import { t } from '#/base/texts';
import { Page, RecordCard, RecordLine, Tag } from '#/ui';
import { icRemarkEdit } from '#/ui/pictures';

const nothing = () => undefined;

export function Cards() {
  const [on, setOn] = useState(true);
  return (
    <Page title="lanhai.example">
      <RecordCard
        title={`${t('主机记录')}：www`}
        tick={{ on, onTap: () => setOn(!on) }}
        state={{ text: t('正常'), tone: 'success' }}
        facts={[
          { name: t('记录类型'), value: 'A' },
          { name: t('记录值'), value: '203.0.113.10' },
          { name: t('线路类型'), value: t('默认'), wide: true },
        ]}
        actions={[
          { text: t('修改'), picture: icRemarkEdit, onTap: nothing },
          { text: t('暂停'), strong: true, onTap: nothing },
          { text: t('删除'), onTap: nothing },
        ]}
      />
      <RecordCard
        title={`${t('主机记录')}：_verify`}
        tick={{ on: false, onTap: nothing }}
        state={{ text: t('暂停'), tone: 'warning' }}
        facts={[
          { name: t('记录类型'), value: 'TXT' },
          { name: t('记录值'), value: 'site-check=9f2c61d07a4be35518ac-2026' },
          { name: t('优先级'), value: '' },
          { name: t('线路类型'), value: t('中国移动') },
        ]}
      />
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

const DOMAINS = [
  ['lanhai', '主站', '2027-03-18', 'success', '正常'],
  ['1688cha', '', '2027-01-09', 'warning', '即将到期'],
  ['xn--fiq228c', '客户王总，报价八万', '2027-06-30', 'link', '出售中'],
  ['international-logistics', '物流站群', '2028-11-02', 'error', '已到期'],
] as const;

export function Lines() {
  const [chosen, setChosen] = useState('1688cha');
  return (
    <Page title={t('我的域名')}>
      {DOMAINS.map(([name, note, date, tone, state]) => (
        <RecordLine
          key={name}
          domain={`${name}.example`}
          note={note}
          end={date}
          tick={{ on: name === chosen, onTap: () => setChosen(name) }}
          onTap={nothing}
        >
          <Tag tone={tone}>{t(state)}</Tag>
          <Tag>{t('保')}</Tag>
        </RecordLine>
      ))}
    </Page>
  );
}

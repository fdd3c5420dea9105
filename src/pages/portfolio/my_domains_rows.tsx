/*
 * Draws one domain of the user's lists, either as a row for domains in the account or as a card
 * for those that have left it. A row turns the segments of `buildMyDomainStatusSegments` into
 * tags, whose tone and tap target come from `DOMAIN_STATES`. A card has no tags and gives the
 * reason for the removal instead.
 */
import type { MyDomain } from '#/api/portfolio/domains';
import { displayDomain } from '#/api/replies';
import { t, tServer } from '#/base/i18n';
import { open } from '#/navigation';
import type { PagedList } from '#/state';
import { DomainRow, RecordCard, Tag, Text, useCompact } from '#/ui';
import { DOMAIN_STATES, domainStateTone } from '#/views/domain_states';
import { domainDetail, newDomainDetail } from '../domain/routes';
import { buildMyDomainStatusSegments } from './my_domain_status';

/**
 * The code that the status segments use once an expired domain can no longer be renewed. Its tag
 * is drawn as gone.
 */
const REDEMPTION = 9993;

interface MyDomainRowProps {
  readonly domain: MyDomain;
  readonly of: Pick<PagedList<MyDomain, unknown>, 'selection'>;
  /** Whether the domain is new. The row then shows until when the domain can be returned, not when it expires. */
  readonly isNew?: boolean;
}

/**
 * An expiry of "2026-03-10 23:00:00" is cut to "2026-03-10". For a new domain the first 16
 * characters are kept, so the time down to the minute stays visible. In compact mode the tags are
 * left out and their segments aren't built.
 */
export function MyDomainRow({ domain, of, isNew }: MyDomainRowProps) {
  const { ym, bz, dqsj, okscsj } = domain;
  const short = useCompact();
  const detail = isNew ? newDomainDetail : domainDetail;
  return (
    <DomainRow
      of={of}
      row={domain}
      domain={displayDomain(domain)}
      note={bz}
      end={isNew ? okscsj.slice(0, 16) : dqsj.slice(0, 10)}
      onTap={() => open(detail, { ym, data: domain })}
    >
      {!short &&
        buildMyDomainStatusSegments(domain).map(({ code, text, label }) => {
          // A state without an entry or without a page gives undefined, so its tag can't be
          // tapped. The text can serve as the key, because the segments contain no text twice.
          const page = DOMAIN_STATES[code]?.page;
          return (
            <Tag
              key={text}
              tone={domainStateTone(code)}
              gone={code === REDEMPTION}
              onTap={page && (() => page(ym.trim() || displayDomain(domain)))}
            >
              {label ?? text}
            </Tag>
          );
        })}
    </DomainRow>
  );
}

/** Why a domain has left the account, by `scfs`. */
const REASONS: Readonly<Record<number, string>> = {
  1: '过期删除',
  9: '注册失败',
  88: '已转出',
  99: '已转原注册商',
};

/**
 * An unlisted `scfs` is shown as "其他": 88 gives "已转出", but 5 has no entry. Unlike a row, the card
 * doesn't open a detail page.
 */
export const DeletedDomainCard = ({ domain }: { readonly domain: MyDomain }) => (
  <RecordCard
    domain={displayDomain(domain)}
    state={
      <Text font="figures" tone="subtitle" size={13}>
        {domain.dqsj.slice(0, 10)}
      </Text>
    }
    facts={[
      { name: t('注册时间'), value: domain.zcsj, wide: true },
      { name: t('删除时间'), value: domain.scsj, wide: true },
      { name: t('原注册商'), value: tServer(domain.zcs), wide: true },
      { name: t('删除原因'), value: t(REASONS[domain.scfs] ?? '其他'), wide: true },
    ]}
  />
);

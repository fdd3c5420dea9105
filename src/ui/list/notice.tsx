import { displayIdnDomainInText } from '#/base/domain_names';
import { amountText } from '#/base/money';
import { Icon } from '../basic/icon';
import { Image } from '../basic/image';
import { Pressable } from '../basic/pressable';
import { iconMinArrowRight } from '../pictures';
import { Aside } from '../text/aside';
import { keepTogether } from '../text/keep_together';
import { DomainName, Tag, type TagTone } from '../text/names';
import { SafeHtml } from '../text/safe_html';
import { Text, type Tone } from '../text/text';
import css from './notice.module.css';

/**
 * One part of a notice: a text, a text with domains, a single large domain, an amount, a remark, or a name with its
 * value.
 */
export type NoticePart =
  | { readonly text: string; readonly tone?: Tone }
  | { readonly names: string }
  | { readonly domain: string }
  | { readonly sum: string; readonly of: string; readonly unit?: string }
  | { readonly remark: string }
  | { readonly name: string; readonly value: string; readonly tone?: Tone };

export interface NoticeContent {
  readonly title: string;
  readonly tag?: { readonly text: string; readonly tone: TagTone };
  /** The address of a picture above the title. If it is empty, a grey area is shown. */
  readonly banner?: string;
  readonly parts: readonly NoticePart[];
  readonly link?: { readonly text: string; readonly onTap: () => unknown };
  /** Called when the user taps the card. */
  readonly onTap?: () => unknown;
}

/** A message from the registrar, with its time above it. */
export const Notice = ({ time, of: notice }: { readonly time: string; readonly of: NoticeContent }) => (
  <article class={css.notice}>
    <time>{time}</time>
    <Pressable class={css.card!} onTap={notice.onTap} label={notice.title}>
      {notice.banner !== undefined && (
        <div class={css.banner} style={{ aspectRatio: 100 / 43 }}>
          <Image src={notice.banner} size="full" fit="cover" />
        </div>
      )}
      <h2>
        {notice.title}
        {notice.tag && <Tag tone={notice.tag.tone}>{notice.tag.text}</Tag>}
      </h2>
      {notice.parts.map((part, at) => (
        <Part key={at} of={part} />
      ))}
      {notice.link && (
        <button type="button" class={css.onward} onClick={notice.link.onTap}>
          {notice.link.text}
          <Icon of={iconMinArrowRight} size={14} />
        </button>
      )}
    </Pressable>
  </article>
);

function Part({ of: part }: { readonly of: NoticePart }) {
  if ('text' in part) return <SafeHtml text={part.text} tone={part.tone} lineHeight={21} pictures />;
  if ('names' in part)
    return <Text font="names">{keepTogether(displayIdnDomainInText(part.names, part.names))}</Text>;
  if ('domain' in part) {
    return (
      <div class={css.domain}>
        <DomainName name={part.domain} size={24} selectable />
      </div>
    );
  }
  if ('sum' in part) {
    return (
      <p class={css.sum}>
        <span>{part.sum}</span>
        {!part.unit && <small>¥ </small>}
        {part.unit ? part.of : amountText(part.of)}
        {part.unit && <small>{part.unit}</small>}
      </p>
    );
  }
  if ('remark' in part) return <Aside>{part.remark}</Aside>;
  return (
    <dl>
      <dt>{part.name}</dt>
      <dd style={{ color: part.tone && `var(--${part.tone})` }}>{part.value}</dd>
    </dl>
  );
}

import { useState } from 'preact/hooks';
import { removeInvisible } from '#/base/formats';
import { t } from '#/base/i18n';
import { type InputKind, normalizeDomains } from '#/base/input_kinds';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { iconDelete, iconSearch } from '../pictures';
import { Field } from '../text/field';
import { askText } from './ask_text';
import css from './domain_search.module.css';
import { showSheet } from './sheet';

interface WordsQuestion {
  readonly title?: string;
  readonly placeholder?: string;
  /** The text of the current search. If it consists of several domains, they are separated by ",". */
  readonly words?: string;
  /**
   * The kind of text that the user searches for. By default `domains`, which allows several domains. A text of any
   * other kind isn't split at commas.
   */
  readonly kind?: InputKind;
  /** Whether the result has one domain per line. By default the domains are separated by ",". */
  readonly keepsLines?: boolean;
}

const wordsOf = (typed: string, { kind = 'domains', keepsLines }: WordsQuestion): string =>
  kind !== 'domains'
    ? removeInvisible(typed)
    : normalizeDomains(typed).replaceAll('\n', keepsLines ? '\n' : ',');

/**
 * Lets the user search a list for domains, which the user types one per line. Resolves with undefined if the user
 * closes the sheet.
 */
export const searchDomains = ({ title = t('输入要查询的域名'), ...question }: WordsQuestion = {}) =>
  showSheet<string>(title, (close) => <DomainSearch {...question} close={close} />, {
    height: '80vh',
  });

/**
 * Like `searchDomains`, but opens a small dialog, and always returns one domain per line. Returns an empty text if the
 * user taps "清空" to end the search.
 */
export async function askDomains(question: WordsQuestion = {}): Promise<string | undefined> {
  const {
    title = t('域名搜索'),
    placeholder = t('多个域名搜索用“,”或换行分隔'),
    words,
    kind = 'domains',
  } = question;
  const typed = await askText({
    kind,
    shape: 'dialog',
    title,
    placeholder,
    value: words,
    lines: kind === 'domains' ? 6 : 1,
    ok: t('搜索'),
    clearText: t('清空'),
  });
  return typed && wordsOf(typed, { ...question, keepsLines: true });
}

interface DomainSearchProps extends WordsQuestion {
  readonly close: (words: string) => void;
}

function DomainSearch({
  words = '',
  placeholder = t('多个域名搜索用“,”或换行分隔'),
  kind = 'domains',
  keepsLines,
  close,
}: DomainSearchProps) {
  const [text, setText] = useState(kind === 'domains' ? words.replaceAll(',', '\n') : words);
  const [cleared, setCleared] = useState(0);
  const clear = () => {
    setText('');
    setCleared(cleared + 1);
  };
  const search = () => {
    close(wordsOf(text, { kind, keepsLines }));
  };
  return (
    <div class={css.search}>
      <Field
        key={cleared} // changes when the field is cleared: a new field takes the focus, so the keyboard stays open
        variant="bare"
        kind={kind}
        value={text}
        onInput={setText}
        placeholder={placeholder}
        lines={kind === 'domains' ? 2 : 1}
        enter="search"
        onEnter={search}
        autoFocus
      />
      <footer>
        <Button variant="bare" onTap={clear}>
          <Icon of={iconDelete} color="var(--link)" /> {t('清空记录')}
        </Button>
        <Button onTap={search}>
          <Icon of={iconSearch} size={18} color="currentColor" /> {t('搜索')}
        </Button>
      </footer>
    </div>
  );
}

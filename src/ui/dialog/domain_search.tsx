import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { iconDelete, iconSearch } from '../pictures';
import { Field } from '../text/field';
import { normalizeDomains } from '../text/normalize_input';
import { askText } from './ask_text';
import css from './domain_search.module.css';
import { showSheet } from './sheet';

interface WordsQuestion {
  readonly title?: string;
  readonly placeholder?: string;
  /** The current search: domains separated by ",", or other words. */
  readonly words?: string;
  /** Whether the user searches for a single word, such as a number, and not for domains. */
  readonly single?: boolean;
  /** Whether the result has one domain per line. By default the domains are separated by ",". */
  readonly keepsLines?: boolean;
}

const wordsOf = (typed: string, { single, keepsLines }: WordsQuestion): string =>
  single ? typed : normalizeDomains(typed).replaceAll('\n', keepsLines ? '\n' : ',');

/**
 * Lets the user type the domains to search a list for, one per line. Resolves with undefined if the user closes the
 * sheet.
 */
export const searchDomains = ({ title = t('输入要查询的域名'), ...question }: WordsQuestion = {}) =>
  showSheet<string>(title, (close) => <DomainSearch {...question} close={close} />, {
    height: '80vh',
  });

/**
 * Does the same in a small dialog, and always returns one domain per line. An empty text means that the user ends the
 * search.
 */
export async function askDomains(question: WordsQuestion = {}): Promise<string | undefined> {
  const { title = t('域名搜索'), placeholder = t('多个域名搜索用“,”或换行分隔'), words, single } = question;
  const typed = await askText({
    kind: 'dialog',
    title,
    placeholder,
    value: words,
    lines: single ? 1 : 6,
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
  single,
  keepsLines,
  close,
}: DomainSearchProps) {
  const [text, setText] = useState(words.replaceAll(',', '\n'));
  const [cleared, setCleared] = useState(0);
  const clear = () => {
    setText('');
    setCleared(cleared + 1);
  };
  const search = () => {
    close(wordsOf(text, { single, keepsLines }));
  };
  return (
    <div class={css.search}>
      <Field
        key={cleared} // a new field takes the focus again, so the keyboard stays open
        variant="bare"
        value={text}
        onInput={setText}
        placeholder={placeholder}
        lines={single ? 1 : 2}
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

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
  /** What the list is searched for now: domains with "," between them, or other words. */
  readonly words?: string;
  /** Not for domains, but for one word such as a number. */
  readonly single?: boolean;
  /** The server takes lines as they were typed, in place of "," between them. */
  readonly keepsLines?: boolean;
}

const wordsOf = (typed: string, { single, keepsLines }: WordsQuestion): string =>
  single ? typed : normalizeDomains(typed).replaceAll('\n', keepsLines ? '\n' : ',');

/** Lets the user type what a list is searched for, one domain a line; nothing when it is left. */
export const searchDomains = ({ title = t('输入要查询的域名'), ...question }: WordsQuestion = {}) =>
  showSheet<string>(title, (close) => <DomainSearch {...question} close={close} />, {
    height: '80vh',
  });

/** The same in a small dialog. An empty text is a wish too: to search no more. */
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
        key={cleared} // a new one takes the keyboard back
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

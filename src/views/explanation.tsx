import { useEffect, useMemo } from 'preact/hooks';
import { getPageText, type PageText } from '#/api/contents';
import { tServer } from '#/base/i18n';
import { type LoadOptions, Resource } from '#/state';
import { Card, type OnLink, SafeHtml, useAutoLoad } from '#/ui';

/** A title, and what it says. */
type Said = Pick<PageText, 'bt' | 'sm'>;

interface ExplanationProps {
  /** The server's name for the text, such as "plxf"; or the text itself. */
  readonly of: string | Said;
  /** Shows the title too, and then nothing without one. */
  readonly titled?: boolean;
  /** Stands there until the server gives a text, if it has one. */
  readonly fallback?: string;
  /** Gets the text that is shown. */
  readonly onShown?: (text: string) => void;
  readonly onLink?: OnLink;
}

/** A card with what is said about a page; there is none until it is known. */
export function Explanation({ of, titled, fallback = '', onShown, onLink }: ExplanationProps) {
  const named = useMemo(
    () => (typeof of === 'string' ? new Resource({ load: (options) => load(of, options) }) : undefined),
    [],
  );
  useAutoLoad(named, fallback !== '' && 'silent');
  const { bt, sm } = (typeof of === 'string' ? named?.value : of) ?? { bt: '', sm: '' };
  const text = sm || fallback;
  useEffect(() => onShown?.(text), [text]);

  if (!text || (titled && !bt)) return null;
  return (
    <Card title={titled && bt}>
      <SafeHtml text={text} tone="content" onLink={onLink} />
    </Card>
  );
}

async function load(name: string, options: LoadOptions): Promise<Said> {
  const { bt = '', sm = '' } = (await getPageText.with(options)(name)).data ?? {};
  return { bt: tServer(bt), sm: tServer(sm) };
}

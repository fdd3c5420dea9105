import { useEffect, useState } from 'preact/hooks';
import { getPageText, type PageText } from '#/api/contents';
import { Failure } from '#/base/failure';
import { hkString } from '#/base/texts';
import { Card, Formatted, type OnLink } from '#/ui';

/** A title, and what it says. */
type Said = Pick<PageText, 'bt' | 'sm'>;

interface ExplanationProps {
  /** The server's name for the text, such as "plxf"; or the text itself. */
  readonly of: string | Said;
  /** Shows the title too, and then nothing without one. */
  readonly titled?: boolean;
  /** Stands there when the server has no text or gives none; a failure then needs no words. */
  readonly fallback?: string;
  /** Gets the text that will be shown. */
  readonly onLoaded?: (text: string) => void;
  readonly onLink?: OnLink;
}

/** A card with what is said about a page; there is none until it is known. */
export function Explanation({ of, titled, fallback = '', onLoaded, onLink }: ExplanationProps) {
  const [page, setPage] = useState<Said>();
  useEffect(() => {
    const show = async () => {
      const { bt, sm } = typeof of === 'string' ? await load(of, fallback ? { quiet: true } : {}) : of;
      const text = sm || fallback;
      setPage({ bt, sm: text });
      if (text) onLoaded?.(text);
    };
    void show();
  }, []);

  if (!page?.sm || (titled && !page.bt)) return null;
  return (
    <Card title={titled && page.bt}>
      <Formatted text={page.sm} tone="content" onLink={onLink} />
    </Card>
  );
}

const NONE: Said = { bt: '', sm: '' };

async function load(name: string, manner: { readonly quiet?: true }): Promise<Said> {
  try {
    const { bt, sm } = (await getPageText.with(manner)(name)).data ?? NONE;
    return { bt: hkString(bt), sm: hkString(sm) };
  } catch (error) {
    if (error instanceof Failure) return NONE;
    throw error;
  }
}

import type { ComponentChildren } from 'preact';
import { useEffect, useState } from 'preact/hooks';
import { Failure } from '#/base/failure';
import { Formatted, type OnLink } from './formatted';
import { Card } from './layout';

/** A text of the server about one page: `bt` is its title, `sm` what it says. */
interface PageText {
  readonly bt: string;
  readonly sm: string;
}

interface ExplanationProps {
  readonly load: () => Promise<PageText>;
  /** Shows the title too, and then nothing without one. */
  readonly titled?: boolean;
  /** Stands there when the server has no text or gives none. */
  readonly fallback?: string;
  /** Gets the text that will be shown. */
  readonly onLoaded?: (text: string) => void;
  readonly onLink?: OnLink;
  /** Below the text. */
  readonly children?: ComponentChildren;
}

/** A card with what the server says about a page; there is none until it is known. */
export function Explanation({ load, titled, fallback = '', onLoaded, onLink, children }: ExplanationProps) {
  const [page, setPage] = useState<PageText>();
  useEffect(() => {
    const show = async () => {
      const { bt, sm } = await load().catch((error: unknown) => {
        if (error instanceof Failure) return { bt: '', sm: '' };
        throw error;
      });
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
      {children}
    </Card>
  );
}

import { useEffect, useMemo } from 'preact/hooks';
import { getPageText, type PageText } from '#/api/contents';
import { tServer } from '#/base/i18n';
import { type LoadOptions, Resource } from '#/state';
import { Card, type OnLink, ReservedSpace, SafeHtml, useAutoLoad } from '#/ui';

/** The title and the content of an explanation. */
type ExplanationText = Pick<PageText, 'bt' | 'sm'>;

interface ExplanationProps {
  /** The server's name for the text, such as "plxf", or the text itself. */
  readonly of: string | ExplanationText;
  /** Whether the title is shown too. The card is then hidden if the text has no title. */
  readonly titled?: boolean;
  /** The text until the server's text has loaded. It stays visible if the server has no text. */
  readonly fallback?: string;
  /** Called with the visible text, at first and after each change. */
  readonly onShown?: (text: string) => void;
  readonly onLink?: OnLink;
}

/** The height in pixels of a title and four lines, reserved until the height of the text is known. */
const USUAL_HEIGHT = 133;

/** A card with an explanation of the page. Hidden until there is a text. */
export function Explanation({ of, titled, fallback = '', onShown, onLink }: ExplanationProps) {
  const named = useMemo(
    () => (typeof of === 'string' ? new Resource({ load: (options) => load(of, options) }) : undefined),
    [],
  );
  useAutoLoad(named, fallback !== '' && 'silent');
  const { bt, sm } = (typeof of === 'string' ? named?.value : of) ?? { bt: '', sm: '' };
  const text = sm || fallback;
  useEffect(() => onShown?.(text), [text]);

  const card = text && (!titled || bt) && (
    <Card title={titled && bt}>
      <SafeHtml text={text} tone="content" onLink={onLink} pictures />
    </Card>
  );
  if (!named || fallback) return card || null;
  return (
    <ReservedSpace of={named} name={`explanation ${of as string}`} defaultHeight={USUAL_HEIGHT}>
      {card}
    </ReservedSpace>
  );
}

async function load(name: string, options: LoadOptions): Promise<ExplanationText> {
  const { bt = '', sm = '' } = (await getPageText.with(options)(name)).data ?? {};
  return { bt: tServer(bt), sm: tServer(sm) };
}

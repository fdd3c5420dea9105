interface RuleSection {
  readonly title: string;
  /** The text of the section, as HTML. */
  readonly body: string;
}

/** A title is a `<font>` element whose text ends with a colon. */
const TITLE = /<font[^>]*>\s*([^<：:]+?)\s*[：:]\s*<\/font>/gi;
const BLANK = String.raw`(?:\s|&nbsp;|<br\s*/?>)+`;
const EDGES = new RegExp(`^${BLANK}|${BLANK}$`, 'gi');

/**
 * Splits the server's rules, which are HTML, into sections. Leaves out the text before the first title, and titles
 * without a text.
 */
export function ruleSections(html: string): readonly RuleSection[] {
  const [, ...parts] = html.replace(/[\r\n]/g, '').split(TITLE);
  const sections: RuleSection[] = [];
  for (let at = 0; at < parts.length; at += 2) {
    const title = parts[at]!.replace(/\s/g, '');
    const body = parts[at + 1]!.replace(EDGES, '');
    if (title && body) sections.push({ title, body });
  }
  return sections;
}

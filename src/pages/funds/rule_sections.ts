interface RuleSection {
  readonly title: string;
  /** With tags. */
  readonly body: string;
}

/** A text in a colour of its own that ends with a colon begins a section. */
const TITLE = /<font[^>]*>\s*([^<：:]+?)\s*[：:]\s*<\/font>/gi;
const BLANK = String.raw`(?:\s|&nbsp;|<br\s*/?>)+`;
const EDGES = new RegExp(`^${BLANK}|${BLANK}$`, 'gi');

/** Rules as the server writes them, cut at their titles. What stands before the first one, and titles without a text, are left out. */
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

import { type ComponentChildren, Fragment } from 'preact';
import { t } from '#/base/texts';
import { state } from '#/state/state';
import { Check } from '../basic/check';
import { Column } from '../basic/layout';
import { toast } from '../basic/screen';
import { ask } from '../dialog/dialog';
import { Link } from '../text/link';
import { followLink } from '../text/links';
import { Text } from '../text/text';
import css from './consent.module.css';

interface Terms {
  readonly text: string;
  readonly url?: string;
  /** In place of opening their address. */
  readonly onTap?: () => unknown;
}

/** Whether the user has agreed to the terms of what is sent: a field of the form's logic. */
export class Consent {
  @state accessor given = false;

  /** `words` say that it is missing, in place of the usual ones. */
  constructor(
    readonly terms: () => readonly Terms[],
    private readonly words?: () => string,
  ) {}

  /** Says so while it isn't given. */
  get missing(): string | false {
    if (this.given) return false;
    const names = this.terms().map(({ text }) => text);
    return this.words?.() ?? t('请先阅读并同意') + names.join(t('和'));
  }
}

interface AgreeProps {
  readonly of: Consent;
  /** Stands between two terms. */
  readonly and?: string;
  readonly at?: 'start' | 'center';
}

/** The line in which the user gives it. */
export function Agree({ of: consent, and, at = 'center' }: AgreeProps) {
  const lead = t('我已阅读并同意');
  const turn = () => {
    consent.given = !consent.given;
  };
  return (
    <div class={css.agree} style={{ justifyContent: at }}>
      <Check on={consent.given} onTap={turn} size={14} label={lead} />
      <Text size={12} tone="subtitle">
        <span onClick={turn}>{lead}</span>
        {consent.terms().map(({ text, url, onTap = () => url && followLink(url) }, i) => (
          <Fragment key={text}>
            {i > 0 && and}
            <Link tone="agreement" onTap={onTap}>
              {text}
            </Link>
          </Fragment>
        ))}
      </Text>
    </div>
  );
}

interface ConsentQuestion extends AgreeProps {
  readonly title: ComponentChildren;
}

/** Says what cannot be taken back, and asks whether it shall happen: the answer is yes only with the consent. */
export const askConsent = (
  notice: ComponentChildren,
  { title, of: consent, and }: ConsentQuestion,
): Promise<boolean> =>
  ask(
    <Column gap={12}>
      {notice}
      <Agree of={consent} and={and} at="start" />
    </Column>,
    {
      title,
      onOk: () => {
        const { missing } = consent;
        if (missing) toast(missing);
        return !missing;
      },
    },
  );

import { type ComponentChildren, Fragment } from 'preact';
import { t } from '#/base/i18n';
import { state } from '#/state/state';
import { Checkbox } from '../basic/checkbox';
import { Column } from '../basic/layout';
import { toast } from '../basic/screen';
import { showConfirm } from '../dialog/dialog';
import { Link } from '../text/link';
import { followLink } from '../text/links';
import { Text } from '../text/text';
import css from './consent.module.css';

interface Terms {
  readonly text: string;
  readonly url?: string;
  /** Called when the user taps the link to these terms. By default, a tap opens `url`. */
  readonly onTap?: () => unknown;
}

/** Whether the user has agreed to the terms. Part of the logic of a form. */
export class Consent {
  @state accessor isGiven = false;

  /** `words` returns the error message for the case that the user hasn't agreed. There is a default. */
  constructor(
    readonly terms: () => readonly Terms[],
    private readonly words?: () => string,
  ) {}

  /** The error message if the user hasn't agreed, otherwise false. */
  get missing(): string | false {
    if (this.isGiven) return false;
    const names = this.terms().map(({ text }) => text);
    return this.words?.() ?? t('请先阅读并同意') + names.join(t('和'));
  }
}

interface ConsentCheckboxProps {
  readonly of: Consent;
  /** The word between the links to two agreements, such as "和". */
  readonly and?: string;
  readonly justify?: 'start' | 'center';
}

/** A checkbox for the consent, with links to the terms. */
export function ConsentCheckbox({ of: consent, and, justify = 'center' }: ConsentCheckboxProps) {
  const lead = t('我已阅读并同意');
  const turn = () => {
    consent.isGiven = !consent.isGiven;
  };
  return (
    <div class={css.agree} style={{ justifyContent: justify }} data-consent>
      <Checkbox checked={consent.isGiven} onTap={turn} size={14} label={lead} />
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

interface ConsentQuestion extends ConsentCheckboxProps {
  readonly title: ComponentChildren;
}

/**
 * Shows a notice about an action that can't be undone, with a checkbox for the consent. Resolves with true only if the
 * user checks the checkbox and taps "确定".
 */
export const askConsent = (
  notice: ComponentChildren,
  { title, of: consent, and }: ConsentQuestion,
): Promise<boolean> =>
  showConfirm(
    <Column gap={12}>
      {notice}
      <ConsentCheckbox of={consent} and={and} justify="start" />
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

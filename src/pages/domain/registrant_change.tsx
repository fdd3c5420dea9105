/*
 * Asks in a sheet which template a domain should get, and carries out the change before the sheet
 * closes. The caller supplies the templates and the `change` function; the form object holds the
 * selection and its validation, and the fields draw it. Success and leaving close the sheet
 * through separate callbacks, which is how the caller tells them apart.
 */
import { useContext, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import type { Choice } from '#/base/record';
import { open, PageContext, type PageScope } from '#/navigation';
import { action, state, Validator } from '#/state';
import { Card, ChoiceRow, FormRow, FormSheet, Link, showSheet, Text, toast } from '#/ui';
import { registrantTemplateManage } from '../registrants/routes';

interface TemplateQuestion {
  readonly templates: readonly Choice[];
  /** The template that the domain has now. Undefined if it isn't in `templates`. */
  readonly current: Choice | undefined;
  /**
   * Awaited while the sheet is still open. If it rejects, the sheet isn't closed with true.
   */
  readonly change: (template: Choice) => Promise<void>;
}

/**
 * Lets the user change the registrant of a domain by selecting another template. Resolves to true after `change` has
 * succeeded, and to undefined if the user closes the sheet.
 */
export const askRegistrantChange = (question: TemplateQuestion): Promise<true | undefined> =>
  showSheet<true>(
    t('域名模板'),
    (close) => <RegistrantChangeFields {...question} onDone={() => close(true)} onLeave={() => close()} />,
    { height: 'content', ground: true },
  );

interface RegistrantChangeProps extends TemplateQuestion {
  readonly onDone: () => void;
  readonly onLeave: () => void;
}

class RegistrantChangeForm {
  @state accessor template: Choice | undefined;
  /**
   * Gives `false` when a template is selected, and the message otherwise.
   */
  readonly rules = new Validator({ template: () => !this.template && t('请选择模板！') });

  constructor(
    readonly page: PageScope,
    private readonly props: RegistrantChangeProps,
  ) {
    // Preselects the present template. If there is none, submitting stops at the rule until the
    // user selects one.
    this.template = props.current;
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // The assertion relies on the validation above, which has already returned if no template is
    // selected.
    await this.props.change(this.template!);
    this.props.onDone();
  }
}

function RegistrantChangeFields(props: RegistrantChangeProps) {
  const sheet = useContext(PageContext);
  // The initializer runs on the first render only, so the selection survives later renders. The
  // form also keeps the props of that first render.
  const [form] = useState(() => new RegistrantChangeForm(sheet, props));
  const { templates, onLeave } = props;
  const manage = () => {
    // Closes the sheet before the other page opens, so the asker gets undefined and the selection
    // is dropped.
    onLeave();
    return open(registrantTemplateManage);
  };
  return (
    <FormSheet submit={{ text: t('确认'), onTap: () => form.submit() }}>
      <Card>
        <FormRow label={t('选择过户')}>
          <Link onTap={manage}>{t('模板管理')}</Link>
        </FormRow>
        <ChoiceRow
          label={t('域名模板')}
          choices={templates}
          value={form.template?.value}
          onChoose={(id) => (form.template = templates.find(({ value }) => value === id))}
          error={form.rules.error('template')}
        />
        <Text tone="error" size={12}>
          {t('* 注意：域名过户前，请及时检查变更域名ICP备案信息')}
        </Text>
      </Card>
    </FormSheet>
  );
}

/*
 * Turns the protection of many domains on or off in one go. The page edits two things in the
 * logic, the lines of domains and the switch; submitting validates the lines, sends them with the
 * switch's value and then opens the result page with the answers.
 */
import { protectDomains } from '#/api/domain/settings';
import { t, tLines } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { sendLines } from '#/services/send_lines';
import { action, DomainLines, state, Validator } from '#/state';
import { Card, DomainLinesInput, FormPage, FormRow, Switch, toast } from '#/ui';
import { Explanation } from '#/views/explanation';
import { operateResult } from '../portfolio/routes';

export class DomainProtectLogic extends PageLogic<readonly string[]> {
  /**
   * Starts with the domains that the opener passed in `this.args`. The limit of 5000 is also
   * written out in the placeholder text, so change both together.
   */
  readonly domains = new DomainLines({ clearOn: 'nothing', domains: this.args, max: 5000 });
  /** Whether the protection is turned on or off. */
  @state accessor turnsOn = true;
  /**
   * The rule is a function, so it checks the lines as they are when `validate` runs. Its message
   * also appears under the input through `rules.error('domains')`.
   */
  readonly rules = new Validator({ domains: () => this.domains.validate() });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // Read once before sending, so the callback below uses the value from the moment of
    // submitting, even if the switch is flipped meanwhile.
    const { turnsOn } = this;
    const sent = await sendLines(
      this,
      this.domains.all,
      (all, options) => protectDomains.with(options)(all, turnsOn),
      {
        changes: [myDomainsChanged],
      },
    );
    // Runs after the sending has finished. The fields of `sent` are spread beside `type`, which
    // tells the result page which operation the answers belong to.
    await this.open(operateResult, { type: 'bulkDomainProtect', ...sent });
  }
}

export default page(DomainProtectLogic, function DomainProtectPage({ logic }) {
  const { turnsOn } = logic;
  const name = turnsOn ? t('开启域名保护') : t('关闭域名保护');
  return (
    <FormPage title={t('批量设置域名保护')} submit={{ text: t('提交'), onTap: () => logic.submit() }}>
      <DomainLinesInput
        of={logic.domains}
        placeholder={t('请输入域名，格式如：example.com，每行一个，最多5000个')}
        lines={8}
        error={logic.rules.error('domains')}
      />
      <Card>
        <FormRow
          label={name}
          below={
            turnsOn ? t('开启域名保护后域名将不可转移和交易') : t('关闭域名保护，关闭后域名将可以转移和交易')
          }
        >
          <Switch checked={turnsOn} onTap={() => (logic.turnsOn = !turnsOn)} label={name} />
        </FormRow>
      </Card>
      <Explanation titled of={{ bt: t('设置域名保护功能说明'), sm: explanation() }} />
    </FormPage>
  );
});

/**
 * A function instead of a constant, so the translation happens when the page renders and not when
 * the module loads.
 */
const explanation = () =>
  tLines([
    '1. 开启域名保护，表示您不想让这些域名转移所有权，一旦设置成功，域名将不可转出，转入原注册商，交易以及发布出售一口价。',
    '2. 关闭域名保护，表示您对保护的域名，想要恢复到可转移所有权状态，取消后，方可进行转移和交易等操作。',
    '3. 不可转移所有权指的是您在拥有该域名所有权的情况下将域名锁定防止误操作，其他原因如您的域名到期未续费导致如域名删除，变更所有人等后果，由您自行承担。',
  ]);

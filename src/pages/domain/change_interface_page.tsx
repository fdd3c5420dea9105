/*
 * Lets the user move up to 100 domains to another registrar interface, which costs money and can't
 * be refunded. The logic holds the domain lines and the selected interface, and the inputs of the
 * page read and change them directly. Submitting checks the lines, sends them and then opens the
 * result page with the outcome.
 */
import { moveToInterface } from '#/api/domain/settings';
import { getRegistryInterfaces } from '#/api/options';
import { t, tChoice, tLines } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { sendLines } from '#/services/send_lines';
import { action, DomainLines, Resource, state, Validator } from '#/state';
import { Card, ChoiceRow, FormPage, Tip, toast } from '#/ui';
import { DomainPriceRow } from '#/views/domain_price_row';
import { Explanation } from '#/views/explanation';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { operateResult } from '../portfolio/routes';
import { interfaceMoves } from './routes';

export class ChangeInterfaceLogic extends PageLogic<readonly string[]> {
  /**
   * The domains passed to the page fill the input at the start.
   */
  readonly domains = new DomainLines({ clearOn: [this, moveToInterface], domains: this.args, max: 100 });
  readonly interfaces = new Resource({
    // `with(options)` returns the call with these options, and the second pair of brackets runs
    // it. Each choice is then translated.
    load: async (options) => (await getRegistryInterfaces.with(options)()).map(tChoice),
  });
  /**
   * The selected interface. By default none is selected, because the change costs as much as a renewal for one year. So
   * the user has to decide.
   */
  @state accessor jk: string | undefined = undefined;
  readonly rules = new Validator({ domains: () => this.domains.validate() });

  /**
   * If the check finds a problem, its text appears as a toast and nothing is sent.
   */
  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    const { all: domains, group } = this.domains;
    const { jk = '' } = this;
    // The callback has to send `all`, the lines that it is given, and not `domains`. Without a
    // group, the group's ID is an empty text.
    const sent = await sendLines(
      this,
      domains,
      (all, options) => moveToInterface.with(options)(all, group?.id ?? '', jk),
      {
        idempotentCall: moveToInterface,
        changes: [myDomainsChanged],
      },
    );
    // `sent` is spread last, so a `type` in it would replace 'interface'.
    await this.open(operateResult, { type: 'interface', ...sent });
  }
}

export default page(ChangeInterfaceLogic, function ChangeInterfacePage({ logic }) {
  return (
    <FormPage
      title={t('域名转接口')}
      action={{ text: t('查看'), onTap: () => open(interfaceMoves) }}
      submit={{ text: t('确定'), onTap: () => logic.submit() }}
    >
      <Tip>{t('如果您需要指定国内或海外注册商接口可以使用转接口功能，转接口成功后域名会续费一年。')}</Tip>
      <GroupDomainsInput
        of={logic.domains}
        placeholder={t('请输入域名，每行一个，最多100个')}
        lines={10}
        error={logic.rules.error('domains')}
      />
      <Card>
        <ChoiceRow
          label={t('选择接口')}
          choices={logic.interfaces}
          value={logic.jk}
          onChoose={(jk) => (logic.jk = jk)}
        />
        <DomainPriceRow
          name={t('转入价格')}
          note={t('转接口前请务必先查看本站转入价格，后缀不同转入价格不同， 一旦提交成功无法退款。')}
        />
      </Card>
      <Explanation titled of={{ bt: t('注意事项'), sm: notes() }} />
    </FormPage>
  );
});

/**
 * A function, so the texts are translated when the page is rendered, not when the module loads. It
 * can stand below the page because it is called only then.
 */
const notes = () =>
  tLines([
    '1、完成时间一般在1-7天内完成，转移完成后正常情况域名过期时间会增加一年，相当于续费了1年。',
    '2、域名成功转接口后60天内无法再次转出/转接口，这是最高注册局的限制，希望理解！',
    '3、域名转接口过程中，将限制域名部分操作，转出/转入原注册商/提交续费等，待转移完成后可自动恢复。',
    '4、域名一旦提交成功将无法再申请退款，因为钱已经被注册局扣掉了，请谨慎以及仔细操作，如转接口失败，我们将把转接口费用退还到您的账户。',
    '5、国际域名续费/转入/得标60天内更换接口，可能会产生“续费掉年”现象，如出现掉年现象本站无法退款，希望理解！。',
  ]);

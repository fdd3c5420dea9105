/*
 * Sets the same name servers for up to 300 domains at once. The domains come from the page's
 * argument and can be edited, and the name servers come from one saved set. `submit` checks both,
 * asks for confirmation, sends the domains through `sendLines` and opens the result page with what
 * came back.
 */
import { getNameServerChoices, setNameServersOfMany } from '#/api/dns/servers';
import { t, tChoice, tLines } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { sendLines } from '#/services/send_lines';
import { action, ChoiceResource, DomainLines, mustBeDomain, Validator } from '#/state';
import { Card, ChoiceResourceRow, escapeHtml, FormPage, inTone, Link, Row, showConfirm, toast } from '#/ui';
import { Explanation } from '#/views/explanation';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { operateResult } from '../portfolio/routes';
import { nameServerSetEdit, nameServerSetList } from './routes';

export class NameServerUpdateLogic extends PageLogic<readonly string[]> {
  readonly domains = new DomainLines({
    clearOn: 'nothing',
    domains: this.args,
    max: 300,
    rule: mustBeDomain,
  });
  /**
   * The saved sets of name servers. They reload when the page becomes visible, because other pages can change them. The
   * selected set stays selected.
   */
  readonly sets = new ChoiceResource({
    load: async (options) => (await getNameServerChoices.with(options)()).map(tChoice),
    reloadOnShow: true,
  });
  readonly rules = new Validator({
    domains: () => this.domains.validate(),
    // Without name servers, the request would remove the current name servers of the domains.
    servers: () => !this.sets.selected?.value && t('请选择DNS'),
  });

  @action async submit(): Promise<void> {
    // Waits for the sets before the rules run. A tap during loading would otherwise find no
    // selected set and report 请选择DNS.
    await this.sets.getOrLoad();
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // The domains, group and servers are read before the question, so the request uses the servers
    // that the user confirmed.
    const { all: domains, group } = this.domains;
    // `!` holds because the `servers` rule has just rejected a missing selection or an empty
    // value.
    const servers = this.sets.selected!.value;
    // Escapes first and adds the tone second. The other way round, the markup of the tone would be
    // escaped as well.
    const named = inTone('primary', escapeHtml(servers));
    if (!(await this.whileOpen(showConfirm)(t('您是否确定将域名DNS修改为{servers}？', { servers: named }))))
      return;
    // The group id is empty if no group is selected. The callback sends the lines it receives as
    // `all`, not the outer `domains`.
    const sent = await sendLines(this, domains, (all, options) =>
      setNameServersOfMany.with(options)(all, group?.id ?? '', servers),
    );
    // `sent` is spread after `type`, so a field of that name in it would replace 'dns'.
    await this.open(operateResult, { type: 'dns', ...sent });
  }
}

export default page(NameServerUpdateLogic, function NameServerUpdatePage({ logic }) {
  return (
    <FormPage
      title={t('批量修改DNS')}
      action={{ text: t('DNS管理'), onTap: () => open(nameServerSetList) }}
      submit={{ text: t('确定'), onTap: () => logic.submit() }}
    >
      <GroupDomainsInput
        of={logic.domains}
        placeholder={t('请输入域名，每行一个，最多300个，输入的域名需带后缀')}
        error={logic.rules.error('domains')}
      />
      <Card>
        <ChoiceResourceRow
          label={t('选择DNS')}
          of={logic.sets}
          error={logic.rules.error('servers')}
          below={
            <Row justify="end">
              <Link onTap={() => open(nameServerSetEdit)}>{t('添加')}</Link>
            </Row>
          }
        />
      </Card>
      <Explanation
        titled
        of={{
          bt: t('批量修改域名DNS说明'),
          sm: tLines([
            '1. 此操作可以批量修改多个域名DNS，务必修改的DNS是正确的，否则会出现失败问题',
            '2. 修改后您需要手动查看是否成功(默认全国生效时间为24小时)',
          ]),
        }}
      />
    </FormPage>
  );
});

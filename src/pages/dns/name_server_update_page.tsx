import { getNameServerChoices, setNameServersOfMany } from '#/api/dns/servers';
import { hkChoice, t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { sendLines } from '#/services/send_lines';
import { action, DomainLines, misspelt, Options, Rules } from '#/state';
import { ask, betweenNames, Card, FormPage, inTone, Link, OptionRow, plain, Row, toast } from '#/ui';
import { Explanation } from '#/views/explanation';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { operateResult } from '../portfolio/routes';
import { nameServerSetEdit, nameServerSetList } from './routes';

export class NameServerUpdateLogic extends PageLogic<readonly string[]> {
  readonly domains = new DomainLines({ orders: 'nothing', domains: this.args, max: 300 });
  /** Other pages may change them; what is chosen stays so. */
  readonly sets = new Options({
    load: async (manner) => (await getNameServerChoices.with(manner)()).map(hkChoice),
    freshFor: 0,
  });
  readonly rules = new Rules({
    domains: () => this.domains.wrong(misspelt),
    // Without one the domains would lose the servers that they have.
    servers: () => !this.sets.chosen?.value && t('请选择DNS'),
  });

  @action async submit(): Promise<void> {
    await this.sets.needed();
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    const { all: domains, group } = this.domains;
    const servers = this.sets.chosen!.value;
    const named = inTone('primary', betweenNames(plain(servers)));
    if (!(await this.own(ask)(t('您是否确定将域名DNS修改为{servers}？', { servers: named })))) return;
    const sent = await sendLines(this, domains, (all) => setNameServersOfMany(all, group?.id ?? '', servers));
    await this.own(open)(operateResult, { type: 'dns', ...sent });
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
        hint={t('请输入域名，每行一个，最多300个，输入的域名需带后缀')}
        wrong={logic.rules.wrong('domains')}
      />
      <Card>
        <OptionRow
          name={t('选择DNS')}
          of={logic.sets}
          wrong={logic.rules.wrong('servers')}
          below={
            <Row at="end">
              <Link onTap={() => open(nameServerSetEdit)}>{t('添加')}</Link>
            </Row>
          }
        />
      </Card>
      <Explanation
        titled
        of={{
          bt: t('批量修改域名DNS说明'),
          sm: [
            t('1. 此操作可以批量修改多个域名DNS，务必修改的DNS是正确的，否则会出现失败问题'),
            t('2. 修改后您需要手动查看是否成功(默认全国生效时间为24小时)'),
          ].join('<br>'),
        }}
      />
    </FormPage>
  );
});

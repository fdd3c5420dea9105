import type { MyDomain } from '#/api/portfolio/domains';
import { displayDomain } from '#/api/replies';
import { Failure } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, Resource } from '#/state';
import { Card, DomainName, FormRow, Page, ResourceView, Text } from '#/ui';
import { batchSetGroup, newDomainDelete } from '../portfolio/routes';
import { ownRow } from './own_row';
import type { DomainDetailParams } from './params';

export class NewDomainDetailLogic extends PageLogic<DomainDetailParams> {
  readonly ym = this.args.data?.ym || this.args.ym;
  /**
   * The domain's row from the domain list. The page uses this row because only the list contains the deadline for
   * returning the domain.
   */
  readonly domain = new Resource<MyDomain>({
    load: async (options) => {
      const row = await ownRow(this.ym, { oksc: '1' }, options);
      if (row) return row;
      this.domain.value = undefined; // the domain was returned, or it is too late to return it
      throw new Failure(t('该域名已不在新注期'));
    },
    reloadOnShow: true,
  });

  override onOpen(): void {
    this.domain.value = this.args.data;
  }

  @action async changeGroup(): Promise<void> {
    await this.open(batchSetGroup, { data: [this.ym] });
    myDomainsChanged.publish();
  }

  async remove(): Promise<void> {
    await this.open(newDomainDelete, [this.ym]);
  }
}

/** The details of a new domain, which can still be returned to the registry. */
export default page(NewDomainDetailLogic, function NewDomainDetailPage({ logic }) {
  return (
    <Page title={t('域名详情')} action={{ text: t('删除'), onTap: () => logic.remove() }}>
      <ResourceView of={logic.domain}>
        {(domain) => (
          <>
            <Card>
              <FormRow label={t('域名')}>
                <DomainName name={displayDomain(domain)} selectable />
              </FormRow>
              {factsOf(domain).map(([name, value]) => (
                <FormRow key={name} label={name}>
                  <Text font="figures">{value || '--'}</Text>
                </FormRow>
              ))}
            </Card>
            <Card>
              <FormRow label={t('设置分组')} onTap={() => logic.changeGroup()}>
                {domain.ymfz || t('未分组')}
              </FormRow>
            </Card>
          </>
        )}
      </ResourceView>
    </Page>
  );
});

const factsOf = ({ zt_txt, zcs2, zcs, zcsj, dqsj, okscsj }: MyDomain) =>
  [
    [t('状态'), tServer(zt_txt)],
    [t('注册商'), tServer(zcs2 || zcs)],
    [t('注册时间'), zcsj],
    [t('到期时间'), dqsj],
    [t('新注期截止'), okscsj],
  ] as const;

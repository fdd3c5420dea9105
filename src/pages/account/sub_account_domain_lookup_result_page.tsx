/*
 * Lists the rows that the lookup page has put into the link, each domain with the id of its owner.
 */
import { t } from '#/base/i18n';
import type { Infer } from '#/base/record';
import { page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { DomainRow, List, Page, Text } from '#/ui';
import type { SubAccountDomainLookupResultParams } from './params';

export class SubAccountDomainLookupResultLogic extends PageLogic<
  Infer<typeof SubAccountDomainLookupResultParams>
> {
  /**
   * The domain is the key because ids can repeat: one account may own several domains, and '--'
   * stands for each one not found.
   */
  readonly found = new PagedList({ rows: this.args.items, key: ({ domain }) => domain });
}

export default page(SubAccountDomainLookupResultLogic, function SubAccountDomainLookupResultPage({ logic }) {
  return (
    <Page title={t('查询结果')}>
      <List
        kind="rows"
        of={logic.found}
        row={(item) => (
          <DomainRow row={item} domain={item.domain} end={<Text tone="link">UID: {item.uid}</Text>} />
        )}
      />
    </Page>
  );
});

import { getPageText } from '#/api/contents';
import { Failure } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { Resource } from '#/state';
import { Collapse, Page, ResourceView, SafeHtml } from '#/ui';
import { ruleSections } from './rule_sections';

export class CreditRulesLogic extends PageLogic {
  readonly rules = new Resource({
    load: async (options) => {
      const { bt = '', sm = '' } = (await getPageText.with(options)('xyed')).data ?? {};
      const sections = ruleSections(tServer(sm));
      if (sections.length === 0) throw new Failure(t('规则内容为空'));
      return { title: tServer(bt).trim(), sections };
    },
  });
}

/** The rules for borrowing money on the account's credit. */
export default page(CreditRulesLogic, function CreditRulesPage({ logic: { rules } }) {
  return (
    <Page title={rules.value?.title || t('本站信用额度规则')}>
      <ResourceView of={rules}>
        {({ sections }) =>
          sections.map(({ title, body }, place) => (
            <Collapse key={place} title={title} open>
              <SafeHtml text={body} pictures />
            </Collapse>
          ))
        }
      </ResourceView>
    </Page>
  );
});

import { getPageText } from '#/api/contents';
import { Failure } from '#/base/failure';
import { hkString, t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { Loaded } from '#/state';
import { Fold, Formatted, LoadedView, Page } from '#/ui';
import { ruleSections } from './rule_sections';

export class CreditRulesLogic extends PageLogic {
  readonly rules = new Loaded({
    load: async (manner) => {
      const { bt = '', sm = '' } = (await getPageText.with(manner)('xyed')).data ?? {};
      const sections = ruleSections(hkString(sm));
      if (sections.length === 0) throw new Failure(t('规则内容为空'));
      return { title: hkString(bt).trim(), sections };
    },
  });
}

/** What holds for money that is borrowed on the account's credit. */
export default page(CreditRulesLogic, function CreditRulesPage({ logic: { rules } }) {
  return (
    <Page title={rules.value?.title || t('本站信用额度规则')}>
      <LoadedView of={rules}>
        {({ sections }) =>
          sections.map(({ title, body }, place) => (
            <Fold key={place} title={title} open>
              <Formatted text={body} />
            </Fold>
          ))
        }
      </LoadedView>
    </Page>
  );
});

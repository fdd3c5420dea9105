/*
 * Lists the account's interface moves, with a search by domain and filters by interface and by
 * state. The search field and both filters write into the query of one paged list, which the rows
 * are drawn from. The choices of the filters come from two resources of their own, separate from
 * the list.
 */
import { getInterfaceMoves } from '#/api/domain/settings';
import { getRegistryInterfaces } from '#/api/options';
import { getRenewalStates } from '#/api/renewal';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { PagedList, Resource } from '#/state';
import { Amount, List, ListFilter, ListHeader, ListSearch, Page, RecordCard, type Tone } from '#/ui';

/** The color of the state. The key is `zt`: 1 done, 2 failed, 9 waiting. */
const TONES: Readonly<Record<number, Tone>> = { 1: 'success', 2: 'error', 9: 'warning' };

export class InterfaceMovesLogic extends PageLogic {
  readonly states = new Resource({ load: getRenewalStates });
  readonly interfaces = new Resource({ load: getRegistryInterfaces });
  /**
   * The keys of `query` are the names that the page passes as `field`: `sou` to the search, `zjk`
   * and `zt` to the filters. Renaming a key means changing it there too.
   */
  readonly rotations = new PagedList({
    load: getInterfaceMoves,
    // Rows are identified by `id`, not by the domain.
    key: ({ id }) => id,
    query: { zt: '', zjk: '', sou: '' },
  });
}

/** The domains that were moved to another interface of the registry. */
export default page(InterfaceMovesLogic, function InterfaceMovesPage({ logic }) {
  // Texts from the server go through `tServer`, fixed labels through `t`. A state without an entry
  // in TONES, such as 5, is drawn in 'subtitle'.
  const { rotations, states, interfaces } = logic;
  return (
    <Page
      title={
        <ListSearch
          of={rotations}
          field="sou"
          placeholder={t('搜索转接口的域名')}
          question={{ keepsLines: true }}
        />
      }
    >
      <ListHeader of={rotations}>
        <ListFilter of={rotations} field="zjk" allText={t('所有转接口')} choices={interfaces} />
        <ListFilter of={rotations} field="zt" allText={t('所有状态')} choices={states} />
      </ListHeader>
      <List
        of={rotations}
        row={({ ym, jk_txt, zt, zt_txt, dqsj, qian, gxsj, sm }) => (
          <RecordCard
            domain={ym}
            state={{ text: tServer(zt_txt), tone: TONES[zt] ?? 'subtitle' }}
            facts={[
              { name: t('转接口'), value: tServer(jk_txt) },
              { name: t('已扣费用'), value: <Amount value={qian} size={13} /> },
              { name: t('原过期时间'), value: dqsj, wide: true },
              { name: t('更新时间'), value: gxsj, wide: true },
              { name: t('说明'), value: tServer(sm), wide: true },
            ]}
          />
        )}
      />
    </Page>
  );
});

import { endingTime, getWaitingReleases, type Release } from '#/api/auction_releases/releases';
import { t, tServer } from '#/base/i18n';
import { isAtLeast } from '#/base/money';
import { waitingReleasesChanged } from '#/base/topics';
import { domainWhoIsLink } from '#/base/web_links';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { action, PagedList } from '#/state';
import { Amount, ListFilter, RecordCard, showConfirm, type Tone } from '#/ui';
import { batchExport } from '../portfolio/routes';
import { namesOf, priceFacts, ReleaseList } from './release_list';
import { releaseRules } from './release_rules';
import { releaseCancelResult } from './routes';
import { setUpReleases } from './set_up_releases';

export class WaitingReleasesLogic extends PageLogic {
  readonly releases = new PagedList({
    load: getWaitingReleases,
    key: ({ id }) => id,
    query: { sfzt: '' },
    reloadOn: [waitingReleasesChanged],
  });

  @action async cancel(selected: readonly Release[]): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('是否取消释放？')))) return;
    await this.open(releaseCancelResult, { list: selected.map(({ id, ym }) => ({ id, ym })) });
  }

  @action async change(selected: readonly Release[]): Promise<void> {
    await setUpReleases(this, '2', namesOf(selected));
  }
}

/** Lists the releases whose auctions haven't started yet. */
export default page(WaitingReleasesLogic, function WaitingReleasesPage({ logic }) {
  const { releases } = logic;
  return (
    <ReleaseList
      title={t('释放中的域名')}
      rules={{ title: t('常见问题'), text: releaseRules() }}
      tip={t('释放成功后，开始预订前，可以修改或取消，进入预订后，不支持取消拍卖。')}
      of={releases}
      choice={
        <ListFilter
          of={releases}
          field="sfzt"
          allText={t('全部状态')}
          choices={{ 释放中: '0', 预订中: '2' }}
        />
      }
      row={(release) => <WaitingReleaseCard of={releases} release={release} />}
      operations={{
        批量取消: (selected) => logic.cancel(selected),
        批量修改: (selected) => logic.change(selected),
        批量导出: (selected) => open(batchExport, namesOf(selected)),
      }}
    />
  );
});

const TONES: Readonly<Record<number, Tone>> = { 0: 'success', 2: 'link' };

interface ItemProps {
  readonly of: WaitingReleasesLogic['releases'];
  readonly release: Release;
}

function WaitingReleaseCard({ of: releases, release }: ItemProps) {
  const { ym, sfzt, sfzt_txt, dqsj, scsj, yd_ren, yd_jg } = release;
  const most = isAtLeast(yd_jg, 1) && (
    <>
      {' '}
      ({t('最高预订')} <Amount value={yd_jg} unit="元" size={13} tone="error" />)
    </>
  );
  return (
    <RecordCard
      of={releases}
      row={release}
      domain={ym}
      state={{ text: tServer(sfzt_txt), tone: TONES[sfzt] ?? 'subtitle' }}
      onTap={() => openWebPage(domainWhoIsLink(ym))}
      facts={[
        { name: t('过期时间'), value: dqsj },
        ...priceFacts(release),
        { name: t('释放日期'), value: scsj },
        { name: t('结拍时间'), value: tServer(endingTime(release)) },
        {
          name: t('预订人数'),
          value: (
            <>
              {yd_ren}
              {most}
            </>
          ),
          wide: true,
        },
      ]}
    />
  );
}

import { endingTime, getWaitingReleases, type Release } from '#/api/auction_releases/releases';
import { hkString, t } from '#/base/texts';
import { waitingReleasesChanged } from '#/base/topics';
import { domainWhoIsLink } from '#/base/web_links';
import { open, page, PageLogic, toWeb } from '#/navigation';
import { action, PagedList } from '#/state';
import { Amount, ask, ListChoice, RecordCard, type Tone } from '#/ui';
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

  @action async cancel(chosen: readonly Release[]): Promise<void> {
    if (!(await this.own(ask)(t('是否取消释放？')))) return;
    await this.own(open)(releaseCancelResult, { list: chosen.map(({ id, ym }) => ({ id, ym })) });
  }

  @action async change(chosen: readonly Release[]): Promise<void> {
    await setUpReleases(this, '2', namesOf(chosen));
  }
}

/** What waits for its day, or can be ordered already. */
export default page(WaitingReleasesLogic, function WaitingReleasesPage({ logic }) {
  const { releases } = logic;
  return (
    <ReleaseList
      title={t('释放中的域名')}
      rules={{ title: t('常见问题'), text: releaseRules() }}
      tip={t('释放成功后，开始预订前，可以修改或取消，进入预订后，不支持取消拍卖。')}
      of={releases}
      choice={
        <ListChoice of={releases} by="sfzt" all={t('全部状态')} choices={{ 释放中: '0', 预订中: '2' }} />
      }
      row={(release) => <WaitingReleaseCard of={releases} release={release} />}
      operates={{
        批量取消: (chosen) => logic.cancel(chosen),
        批量修改: (chosen) => logic.change(chosen),
        批量导出: (chosen) => open(batchExport, namesOf(chosen)),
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
  const most = yd_jg >= 1 && (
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
      state={{ text: hkString(sfzt_txt), tone: TONES[sfzt] ?? 'subtitle' }}
      onTap={() => toWeb(domainWhoIsLink(ym))}
      facts={[
        { name: t('过期时间'), value: dqsj },
        ...priceFacts(release),
        { name: t('释放日期'), value: scsj },
        { name: t('结拍时间'), value: hkString(endingTime(release)) },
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

import { type Source, text, texts } from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call } from '../call';
import { DomainFollowData } from '../records/domain_follow';
import { pageOf } from '../replies';
import { optionsOf } from '../user/options';

/** The listings that the user follows. */
export const getFollowDomainLs = call('user_ym/ykj_gzlist', {
  fields: (paging: Paging, { sou, filter }: { readonly sou?: string; readonly filter?: Source }) => ({
    ...paging,
    sou: sou || undefined,
    ...filter,
  }),
  reply: pageOf(DomainFollowData),
});

/** Their states to choose from. */
export const getFollowDomainStatus = optionsOf('ykjzt', { ykjzt: '1' });

/** Their domains alone. */
export const getGzym = call('user_ym/get_gzym', { reply: ({ data }) => texts(data) });

/** The domains that the user has put by to reserve them, as one text. */
export const getScym = call('qiang/cha_sc', { reply: ({ data }) => text(data) });

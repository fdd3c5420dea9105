import type { ComponentChildren } from 'preact';
import { isAmountKnown, type Release } from '#/api/auction_releases/releases';
import { t } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import type { PagedList } from '#/state';
import { Amount, List, ListHeader, Page, showActionSheet, showAlert, Tip, type Tone } from '#/ui';
import { followRule } from './release_rules';

interface ReleaseListProps {
  readonly title: string;
  /** The rules that the button in the title bar shows. */
  readonly rules: { readonly title: string; readonly text: string };
  readonly tip?: string;
  readonly of: PagedList<Release, JsonObject>;
  /** A filter above the list. */
  readonly choice?: ComponentChildren;
  readonly row: (release: Release) => ComponentChildren;
  /** The batch actions. The keys are the texts in the menu. */
  readonly operations: Readonly<Record<string, (selected: readonly Release[]) => unknown>>;
}

/** The page for the releases in one of three states: waiting, running or ended. */
export function ReleaseList({ title, rules, tip, of: releases, choice, row, operations }: ReleaseListProps) {
  const showRules = () =>
    showAlert(rules.text, {
      title: rules.title,
      ok: t('好的，我已知晓'),
      align: 'start',
      closesOnLink: true,
      onLink: followRule,
    });
  const chooseOperation = async (selected: readonly Release[]) =>
    (await showActionSheet(operations))?.(selected);
  return (
    <Page title={title} action={{ text: rules.title, onTap: showRules }}>
      {tip && <Tip>{`${t('温馨提示')}：${tip}`}</Tip>}
      <ListHeader of={releases}>{choice}</ListHeader>
      <List of={releases} row={row} batch={{ text: t('批量操作'), onTap: chooseOperation }} />
    </Page>
  );
}

export const namesOf = (releases: readonly Release[]): readonly string[] => releases.map(({ ym }) => ym);

/** An amount of a release. Shows "--" if it isn't known yet. */
export const amountIfKnown = (amount: string, tone: Tone = 'title') =>
  isAmountKnown(amount) ? <Amount value={amount} size={13} tone={tone} /> : '--';

/** The facts that the cards of all three lists show. */
export const priceFacts = (release: Release) => [
  { name: t('保留价'), value: <Amount value={release.blj} size={13} tone="error" /> },
  { name: t('成本价'), value: amountIfKnown(release.yhcbqian, 'error') },
  { name: t('手续费比例'), value: `${release.bl}%` },
];

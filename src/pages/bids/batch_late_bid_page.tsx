import { enterAuction } from '#/api/auctions/auctions';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import { action, onSuccess, PagedList } from '#/state';
import {
  Amount,
  askPhrase,
  Button,
  Column,
  DomainRow,
  EmptyState,
  Icon,
  inTone,
  List,
  ListHeader,
  Page,
  Row,
  Text,
} from '#/ui';
import { iconDelete, imgNoData } from '#/ui/pictures';
import type { BatchLateBidParams } from './params';
import { batchLateBidResult } from './routes';

export class BatchLateBidLogic extends PageLogic<BatchLateBidParams | undefined> {
  readonly auctions = new PagedList({ rows: this.args?.list ?? [], key: ({ id }) => id });

  override onOpen(): void {
    onSuccess([this, enterAuction], ({ targets }) => this.auctions.removeTargets(targets));
  }

  /** Each auction costs a fee, so the user has to type a phrase to confirm. */
  @action async submit(): Promise<void> {
    const { all: list } = this.auctions;
    const phrase = t('我确认闯入竞价');
    const hint = t('请输入：{phrase}', { phrase });
    const lines = [
      t('确认闯入竞价吗？这将冻结闯入费！'),
      inTone('error', t('只有您最后得标域名，才会解冻闯入费，否则会直接扣除！')),
      t('如确认请在下方输入框中输入“{phrase}”', { phrase: inTone('link', phrase) }),
    ];
    const about = lines.join('<br>');
    if (
      !(await this.whileOpen(askPhrase)({
        title: t('闯入确认'),
        about,
        placeholder: hint,
        phrase,
        exact: true,
        error: hint,
        link: true,
      }))
    )
      return;
    await requireUnprotected(this);
    this.replace(batchLateBidResult, { list, unuse_count: 0 });
  }
}

export default page(BatchLateBidLogic, function BatchLateBidPage({ logic }) {
  const { auctions } = logic;
  return (
    <Page
      title={t('批量闯入竞价')}
      bottom={
        <Column gap={4} grow>
          <Text size={12} tone="subtitle">
            {t('已自动过滤 {count} 个已有出价资格的域名，无需闯入。', {
              count: logic.args?.unuse_count ?? 0,
            })}
          </Text>
          <Text size={12} tone="error-text">
            {t('只有最后得标才退还闯入费，否则不退还。')}
          </Text>
          <Row gap={10}>
            <Button variant="plain" wide onTap={() => logic.close()}>
              {t('取消')}
            </Button>
            <Button wide disabled={auctions.all.length === 0} onTap={() => logic.submit()}>
              {t('闯入竞价')}
            </Button>
          </Row>
        </Column>
      }
    >
      <ListHeader of={auctions} />
      <List
        kind="rows"
        of={auctions}
        empty={<EmptyState picture={imgNoData} title={t('暂无可闯入竞价的域名')} />}
        row={(auction) => (
          <DomainRow
            row={auction}
            domain={auction.ym}
            whole
            end={
              <Row gap={12}>
                <Amount value={auction.cr_qian.trim()} tone="error" />
                <Button variant="bare" inTurn label={t('删除域名')} onTap={() => auctions.remove(auction.id)}>
                  <Icon of={iconDelete} size={18} />
                </Button>
              </Row>
            }
          />
        )}
      />
    </Page>
  );
});

/*
 * Lists the account's domain remarks and lets the user search, change and delete them. A change
 * goes to the server first, then into the list of this page, and is published on `remarksChanged`
 * so that other lists can update their rows without a reload. In the published maps, an empty text
 * stands for a deleted remark.
 */
import { deleteRemarks, editRemark, getRemarks, type Remark } from '#/api/portfolio/remarks';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { remarksChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, PagedList, reloadIfUnknown } from '#/state';
import {
  askText,
  confirmAndRun,
  escapeHtml,
  List,
  Page,
  RecordCard,
  SearchBox,
  showConfirm,
  Tip,
} from '#/ui';
import { askRemark } from '#/views/ask_remark';

export class RemarkManageLogic extends PageLogic {
  readonly remarks = new PagedList({
    load: getRemarks,
    // `patch` and `remove` find a row by this id, whereas the requests to the server name the
    // domain.
    key: (remark) => remark.id,
    query: '',
  });

  @action async search(): Promise<void> {
    const words = await this.whileOpen(askText)({
      kind: 'text',
      shape: 'dialog',
      title: t('搜索域名备注'),
      placeholder: t('搜索域名备注'),
      value: this.remarks.query,
      ok: t('搜索'),
      clearText: t('清空'),
    });
    // Only undefined means that the dialog was dismissed. An empty text passes the test and
    // searches with the query that the list starts with.
    if (words !== undefined) await this.remarks.search(words);
  }

  @action async edit({ id, ym, bz }: Remark): Promise<void> {
    const question = { value: bz, placeholder: t('请输入备注') };
    const text = await this.whileOpen(askRemark)(toDisplayDomain(ym), question);
    if (text === undefined) return;
    // If it stays unknown whether the server has saved the text, the list is loaded again, because
    // the row could be out of date.
    await reloadIfUnknown(this.whileOpen(editRemark)(ym, text), () => this.remarks.refresh());
    this.remarks.patch(id, { bz: text });
    // Subscribers look up `toCompareKey(row.ym)`, so the key must be built in the same way here.
    remarksChanged.publish(new Map([[toCompareKey(ym), text]]));
  }

  @action async remove({ id, ym }: Remark): Promise<void> {
    const question = t('确定要删除({name})的备注吗？', { name: escapeHtml(toDisplayDomain(ym)) });
    if (!(await this.whileOpen(showConfirm)(question))) return;
    await reloadIfUnknown(this.whileOpen(deleteRemarks)(ym), () => this.remarks.refresh());
    this.remarks.remove(id);
    // The empty text is needed: the domain list keeps its old remark when the map has no entry for
    // a row.
    remarksChanged.publish(new Map([[toCompareKey(ym), '']]));
  }

  @action async removeSelected(selected: readonly Remark[]): Promise<void> {
    // The run stops at the first failure. If the third of five requests fails, `succeeded` holds
    // two items, and only these two are published below.
    const run = await confirmAndRun(this, selected, ({ ym }, options) => deleteRemarks.with(options)(ym), {
      question: t('确定删除选中的域名备注吗？'),
      done: t('操作成功'),
      stopAtFailure: true,
    });
    if (!run.hasEffects) return;
    remarksChanged.publish(new Map(run.succeeded.map(({ item }) => [toCompareKey(item.ym), ''])));
    // Loads the list again instead of removing single rows, so it shows what the server holds
    // after a run that ended early.
    await this.remarks.refresh();
  }
}

export default page(RemarkManageLogic, function RemarkManagePage({ logic }) {
  return (
    <Page
      title={
        <SearchBox
          text={logic.remarks.query}
          placeholder={t('请输入你要查询的域名备注')}
          onTap={() => logic.search()}
        />
      }
    >
      <Tip>{t('域名备注自动同步到预订域名，竞价域名，我的域名列表中，全站统一，一次设置自动同步！')}</Tip>
      <List
        of={logic.remarks}
        row={(remark) => <RemarkCard remark={remark} logic={logic} />}
        batch={{ text: t('批量删除'), onTap: (selected) => logic.removeSelected(selected) }}
      />
    </Page>
  );
});

interface RemarkCardProps {
  readonly remark: Remark;
  readonly logic: RemarkManageLogic;
}

const RemarkCard = ({ remark, logic }: RemarkCardProps) => (
  <RecordCard
    of={logic.remarks}
    row={remark}
    domain={remark.ym}
    facts={[
      { name: t('更新时间'), value: remark.sj, wide: true },
      { name: t('备注'), value: remark.bz, wide: true },
    ]}
    actions={[
      { text: t('修改'), onTap: () => logic.edit(remark) },
      { text: t('删除'), onTap: () => logic.remove(remark) },
    ]}
  />
);

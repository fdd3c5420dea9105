import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { nonBlankLines } from '#/base/plain_text';
import { page, PageLogic } from '#/navigation';
import { Button, CopyBox, copyToClipboard, Page, Tip } from '#/ui';

class BatchExportLogic extends PageLogic<readonly string[]> {
  readonly text = nonBlankLines(this.args.join('\n')).map(toDisplayDomain).join('\n');

  async copy(): Promise<void> {
    await copyToClipboard(this.text, t('内容已复制，您可以去粘贴了！'));
  }
}

/** Shows domains or other lines as text that the user can copy. */
export default page(BatchExportLogic, function BatchExportPage({ logic }) {
  return (
    <Page
      title={t('批量导出结果')}
      bottom={
        <Button wide onTap={() => logic.copy()}>
          {t('一键复制')}
        </Button>
      }
    >
      <Tip>{t('长按复制内容')}</Tip>
      <CopyBox text={logic.text} onLongPress={() => logic.copy()} />
    </Page>
  );
});

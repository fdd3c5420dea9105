/*
 * Takes domains with optional budgets, one per line, and passes them to the page that checks and
 * sends them. No offline bid is set here. `readOfflineLine` does the parsing in both steps:
 * `wrongIn` uses its message to reject a line, and `submit` uses its result as the parameter of
 * the next page.
 */
import { t } from '#/base/i18n';
import { lineFormatsIn } from '#/base/plain_text';
import { page, PageLogic } from '#/navigation';
import { action, DomainLines, Validator } from '#/state';
import { Button, copyToClipboard, FormPage, Icon, Link, Row, showSheet, Text, toast } from '#/ui';
import { iconCaution } from '#/ui/pictures';
import { tellOfflineRules } from '#/views/bid_rules';
import { Explanation } from '#/views/explanation';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { readOfflineLine } from './offline_bid_lines';
import { offlineBidCheck } from './routes';

export class OfflineBidSetLogic extends PageLogic {
  /**
   * The limit must agree with the number in the placeholder of the input.
   */
  readonly domains = new DomainLines({ clearOn: 'nothing', max: 500, columns: ['yuan'], rule: wrongIn });
  readonly rules = new Validator({
    domains: () => this.domains.validate(undefined, t('请输入您要操作的域名')),
  });

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // The parser returns a text for an invalid line. The filter drops such texts, so that `lxjjys`
    // contains records alone, as the route requires.
    const lxjjys = this.domains.all.map(readOfflineLine).filter((line) => typeof line !== 'string');
    // `isOpen` is part of the route's parameters, although the next page offers both starting and
    // stopping.
    await this.open(offlineBidCheck, { lxjjys, isOpen: true });
  }

  /** Shows the supported line formats, with a button that copies them. */
  async showFormats(): Promise<void> {
    // Filled once the explanation is shown. `copyAll` reads it at the time of the tap and falls
    // back to the built-in formats if it finds none in this text.
    let explanation = '';
    const copyAll = () =>
      copyToClipboard(
        lineFormatsIn(explanation) || lineFormatsIn(formats()),
        t('内容已复制，您可以去粘贴了！'),
      );
    await this.whileOpen(showSheet)(
      t('支持的格式'),
      () => (
        <>
          <Explanation of="lxjjsm" fallback={formats()} onShown={(text) => (explanation = text)} />
          <Row padding={12}>
            <Button wide onTap={copyAll}>
              {t('一键复制')}
            </Button>
          </Row>
        </>
      ),
      { height: 'content', ground: true },
    );
  }
}

function wrongIn(line: string, number: number): string | false {
  const read = readOfflineLine(line);
  return typeof read === 'string' && t('第{number}行格式错误', { number }) + read;
}

/** Returns the explanation of the line formats that the page shows if the server sends none. */
function formats(): string {
  // Each line is translated separately, so every text here is a translation key of its own.
  const lines = [
    '格式1：域名',
    '例如：abc.example',
    '格式2：域名|最高预算',
    '例如：abc.example|888',
    '格式3：域名 最高预算',
    '例如：abc.example 888（支持空格键分隔，支持复制excel）',
    '支持空格分隔，也支持直接复制 Excel 的两列域名和预算。',
  ].map((line) => t(line));
  const hint = t('温馨提示：请填写您有出价权限的域名，否则无法添加离线竞价。');
  return [...lines, `<font color="#ff5722">${hint}</font>`].join('<br>');
}

export default page(OfflineBidSetLogic, function OfflineBidSetPage({ logic }) {
  return (
    <FormPage
      title={t('离线竞价设置')}
      action={{ text: t('说明'), onTap: tellOfflineRules }}
      submit={{ text: t('下一步'), onTap: () => logic.submit() }}
    >
      <GroupDomainsInput
        of={logic.domains}
        placeholder={t('请输入域名，每行一个，最多500个')}
        error={logic.rules.error('domains')}
      >
        <Row gap={4} padding={[8, 0]}>
          <Icon of={iconCaution} size={14} color="var(--warning)" />
          <Text size={12}>
            <Link onTap={() => logic.showFormats()}>{t('支持的格式')}</Link>
          </Text>
        </Row>
      </GroupDomainsInput>
    </FormPage>
  );
});

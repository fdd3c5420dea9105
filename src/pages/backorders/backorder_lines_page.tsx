import { placeBackorder } from '#/api/backorders/orders';
import { t } from '#/base/i18n';
import { open, page, PageLogic, stack, whileOpen } from '#/navigation';
import { showPrivacyDialog } from '#/services/privacy_consent';
import { ensureSignedIn, user } from '#/services/user';
import { action, DomainLines, Validator } from '#/state';
import { appState } from '#/storage';
import {
  Card,
  Column,
  DomainLinesInput,
  FormPage,
  inTone,
  LineCount,
  Row,
  SelectableText,
  Text,
  toast,
} from '#/ui';
import { iconQuestion } from '#/ui/pictures';
import { showNotes } from '#/views/notes';
import { readBackorderLine } from './backorder_line';
import { batchBackorder } from './routes';

export class BackorderLinesLogic extends PageLogic {
  readonly domains = new DomainLines({
    clearOn: [this, placeBackorder],
    max: 2000,
    columns: ['code', 'text', 'text', 'yuan'],
    rule: wrongIn,
  });
  readonly rules = new Validator({ domains: () => this.domains.validate(undefined, t('请输入域名！')) });

  override onOpen(): void {
    if (user.isSignedIn) void user.getOverview(); // loads `isAgent`: only agents can set a budget
  }

  @action async submit(): Promise<void> {
    if (!appState.hasConsent) return this.whileOpen(showPrivacyDialog)();
    if (user.isSignedIn) await user.getOverview({ loading: '' });
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    await this.whileOpen(openOrders)(this.domains.all);
  }
}

/**
 * Orders the domains after the user has signed in. Only agents can set a budget. So if an agent has typed the lines, and
 * another user has signed in, removes the budgets.
 */
async function openOrders(lines: readonly string[]): Promise<void> {
  await ensureSignedIn();
  const { page: current } = stack; // the sign-in may have replaced the page with the lines
  await user.getOverview({ loading: '' });
  const list = lines
    .map((line) => readBackorderLine(line, true))
    .filter((order) => typeof order !== 'string')
    .map((order) => (user.isAgent ? order : { ...order, budget: '' }));
  await whileOpen(current, open)(batchBackorder, { list });
}

function wrongIn(line: string, number: number): string | false {
  const order = readBackorderLine(line, user.isAgent);
  return typeof order === 'string' && t('第{number}行格式错误，', { number }) + order;
}

/** Orders domains that are typed as lines. Each line can have its own channel, remark, group and budget. */
export default page(BackorderLinesLogic, function BackorderLinesPage({ logic }) {
  const formats = FORMATS.slice(0, user.isAgent ? 5 : 4).map((format) => t(format));
  return (
    <FormPage
      title={t('按格式预订')}
      action={{ text: t('功能说明'), picture: iconQuestion, onTap: explain }}
      submit={{ text: t('下一步'), onTap: () => logic.submit() }}
    >
      <DomainLinesInput
        of={logic.domains}
        title={t('批量预订域名')}
        placeholder={t('请输入域名，每行一个，最多2000个')}
        lines={13}
        error={logic.rules.error('domains')}
      >
        <Row justify="end" padding={[8, 0]}>
          <LineCount of={logic.domains.text} />
        </Row>
      </DomainLinesInput>
      <Card>
        <SelectableText whole={formats.join('\n')}>
          <Column gap={8}>
            {formats.map((format) => (
              <Text key={format} size={13} tone="subtitle">
                {format.split('\n').map((line) => (
                  <div key={line}>{line}</div>
                ))}
              </Text>
            ))}
          </Column>
        </SelectableText>
      </Card>
    </FormPage>
  );
});

/** The line formats. Only agents see the last one. */
const FORMATS = [
  '格式1：域名\n例如：abc.example',
  '格式2：域名|预订通道\n例如：abc.example|3',
  '格式3：域名|预订通道|备注\n例如：abc.example|3|我的备注',
  '格式4：域名|预订通道|备注|分组\n例如：abc.example|3|我的备注|我的分组',
  '格式5：域名|预订通道|备注|分组|离线竞价预算\n例如：abc.example|3|我的备注|我的分组|1000',
];

function explain(): Promise<void> {
  const notes = [
    t('1、您可以在此功能里批量提交你想要预订的域名。'),
    t('2、您可以按固定文本格式设置好需要提交的域名的预订通道，备注等信息。'),
    user.isAgent && inTone('error', t('3、如果您设置了离线竞价的预算，则需要解除操作保护。')),
  ];
  return showNotes({ bt: t('功能说明'), sm: notes.filter(Boolean).join('<br>') });
}

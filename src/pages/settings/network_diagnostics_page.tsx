/*
 * Draws the state of the network diagnosis: a card for each step, and two buttons at the bottom to
 * start the check and to copy the report. `NetworkDiagnosticsLogic` holds the data and replaces
 * the items as the steps proceed, so the cards change during the check. Before the first check an
 * empty state is shown.
 */
import { page } from '#/navigation';
import { Button, Card, Column, EmptyState, Page, Row, Spinner, Text, type Tone } from '#/ui';
import { imgNoData } from '#/ui/pictures';
import {
  type NetworkDiagnosticItem,
  NetworkDiagnosticsLogic,
  type NetworkDiagnosticStatus,
  STATUS_TEXTS,
} from './network_diagnostics_logic';

/**
 * The `Record` type makes the compiler demand a tone for each status, so a new status can't be
 * forgotten here.
 */
const TONES: Readonly<Record<NetworkDiagnosticStatus, Tone>> = {
  waiting: 'help',
  running: 'primary',
  success: 'success-text',
  failed: 'error-text',
  skipped: 'warning-text',
};

export default page(NetworkDiagnosticsLogic, function NetworkDiagnosticsPage({ logic }) {
  const { items, isChecking, reportText } = logic;
  return (
    <Page
      title="网络检测"
      bottom={
        <Column gap={10} grow>
          <Button onTap={() => logic.startCheck()} disabled={isChecking}>
            {isChecking ? '正在检测...' : '网络检测'}
          </Button>
          <Button variant="outline" onTap={() => logic.copyReport()} disabled={isChecking || !reportText}>
            复制检测信息
          </Button>
        </Column>
      }
    >
      {items.length === 0 && <EmptyState picture={imgNoData} title="暂无检测信息，点击网络检测开始" />}
      {items.map((item) => (
        <Probe key={item.title} of={item} />
      ))}
    </Page>
  );
});

/**
 * The card of one step. The duration is compared with `undefined`, because a step that took 0 ms
 * should still show its time. An empty message, as in a waiting step, takes no space.
 */
const Probe = ({ of: { title, status, message, durationMs } }: { readonly of: NetworkDiagnosticItem }) => (
  <Card>
    <Row justify="space-between" gap={8}>
      <Text bold>{title}</Text>
      <Row gap={6}>
        {status === 'running' && <Spinner />}
        <Text tone={TONES[status]}>{STATUS_TEXTS[status]}</Text>
      </Row>
    </Row>
    {message && (
      <Text size={12} tone="subtitle">
        {message}
      </Text>
    )}
    {durationMs !== undefined && (
      <Column padding={[4, 0]}>
        <Text size={12} tone="content">
          耗时：{durationMs}ms
        </Text>
      </Column>
    )}
  </Card>
);

import { render } from 'preact';
import { t } from '#/base/i18n';
import { EmptyState } from '#/ui';

/** Replaces the whole app by a notice, because the app is open in another window. */
export function showOpenElsewhere(useHere: () => void): void {
  // Embedded web pages and some dialogs are outside of the rendered views. A new body removes them too.
  document.body = document.createElement('body');
  render(
    <EmptyState
      title={t('应用已在其他窗口打开')}
      text={t('同一时间只能在一个窗口中使用')}
      onRetry={useHere}
      retryText={t('在此使用')}
    />,
    document.body,
  );
}

import { host } from '#/platform/host';

/**
 * Follows links to the app, opens the notifications that the user taps, and explains why a photo or a file is missing.
 * The event that has started the app is sent to the first listener.
 */
export function handleExternalEvents(): void {
  host.listen(async (event) => {
    if (event.type === 'link') await (await import('./deep_links')).handleDeepLink(event.url);
    if (event.type === 'notification') await (await import('./notifications')).openMessage(event.payload);
    if (event.type === 'result-lost') await (await import('./photos')).explainLostResult();
  });
}

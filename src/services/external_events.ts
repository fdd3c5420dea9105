import { host } from '#/platform/host';

/**
 * Follows links to the app, and opens the notifications that the user taps. The event that has started the app is sent
 * to the first listener.
 */
export function handleExternalEvents(): void {
  host.listen(async (event) => {
    if (event.type === 'link') await (await import('./deep_links')).handleDeepLink(event.url);
    if (event.type === 'notification') await (await import('./notifications')).openMessage(event.payload);
  });
}

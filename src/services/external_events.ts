import { host } from '#/platform/host';

/**
 * Follows the links to the app that others open, and the notifications that the user taps. What has started the app is told
 * to those who listen at first.
 */
export function handleExternalEvents(): void {
  host.listen(async (event) => {
    if (event.type === 'link') await (await import('./deep_links')).handleDeepLink(event.url);
    if (event.type === 'notification') await (await import('./notifications')).openMessage(event.payload);
  });
}

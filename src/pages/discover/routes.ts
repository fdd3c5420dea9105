import { link, nothing } from '#/navigation';

export const discover = link('/app/discover', () => import('./discover_page'), nothing);

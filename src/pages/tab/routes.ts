import { link, nothing, unwritten } from '#/navigation';
import { soon } from '../unknown/routes';

export type TabName = 'home' | 'message' | 'discover' | 'mine';

export const tab = link('/app/tab', () => import('../home/home_page'), nothing);

// The same page, with another tab to begin with.
export const homeTab = link('/app/tab/app/home', soon, unwritten<TabName>('home'));
export const messageTab = link('/app/tab/app/user/message', soon, unwritten<TabName>('message'));
export const discoverTab = link('/app/tab/app/discover', soon, unwritten<TabName>('discover'));
export const mineTab = link('/app/tab/app/mine', soon, unwritten<TabName>('mine'));

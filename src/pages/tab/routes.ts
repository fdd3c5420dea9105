import { main } from '#/navigation';

const load = () => import('./tab_page');

export const tab = main('/app/tab', load);
export const homeTab = main('/app/tab/app/home', load);
export const messageTab = main('/app/tab/app/user/message', load);
export const discoverTab = main('/app/tab/app/discover', load);
export const mineTab = main('/app/tab/app/mine', load);

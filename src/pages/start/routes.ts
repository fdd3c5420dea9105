import { app, link, main, nothing } from '#/navigation';

const load = () => import('./tab_page');

/** The start opens it, and nobody else. */
export const splash = app('/app/splash', () => import('./splash_page'));
export const tab = main('/app/tab', load);
export const homeTab = main('/app/tab/app/home', load);
export const messageTab = main('/app/tab/app/user/message', load);
export const discoverTab = main('/app/tab/app/discover', load);
export const mineTab = main('/app/tab/app/mine', load);
/** Opens for every path that no page has. */
export const unknown = link('*', () => import('./unknown_page'), nothing);
/** Only developers have it. */
export const appTest = link(
  '/app/test',
  import.meta.env.MODE === 'development' ? () => import('./app_test_page') : unknown.load,
  nothing,
);

import { internalRoute, linkRoute, mainRoute, noParams } from '#/navigation';

const load = () => import('./tab_page');

/** Only the start of the app opens this page. */
export const splash = internalRoute('/app/splash', () => import('./splash_page'));
export const tab = mainRoute('/app/tab', load);
export const homeTab = mainRoute('/app/tab/app/home', load);
export const messageTab = mainRoute('/app/tab/app/user/message', load);
export const discoverTab = mainRoute('/app/tab/app/discover', load);
export const mineTab = mainRoute('/app/tab/app/mine', load);
/** Opens for every path that has no page. */
export const unknown = linkRoute('*', () => import('./unknown_page'), noParams);
/** Only exists in development builds. */
export const appTest = linkRoute(
  '/app/test',
  import.meta.env.MODE === 'development' ? () => import('./app_test_page') : unknown.load,
  noParams,
);

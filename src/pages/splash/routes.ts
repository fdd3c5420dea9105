import { app } from '#/navigation';

/** The start opens it, and nobody else. */
export const splash = app('/app/splash', () => import('./splash_page'));

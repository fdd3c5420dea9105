/*
 * Exports an empty table, so it adds no endpoints.
 */
import type { Endpoint } from './index';

export const groups: Readonly<Record<string, Endpoint>> = {};

import { icBaidu, icBanded, icDouyin, icGuan, icQqrz, icTuijian } from '../pictures';

/** The icons next to a domain, by the names that the server uses for them. */
export const DOMAIN_ICONS: ReadonlyMap<string, string> = new Map([
  ['qq_rz', icQqrz],
  ['bd_rz', icGuan],
  ['bd_pj', icBaidu],
  ['qiang', icBanded],
  ['dyjc', icDouyin],
  ['ymly', icTuijian],
]);

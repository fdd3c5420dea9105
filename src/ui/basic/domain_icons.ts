import { icBaidu, icBanded, icDouyin, icGuan, icQqrz, icTuijian } from '../pictures';

/** What is known of a domain on offer, by the server's names: a picture for each. */
export const DOMAIN_ICONS: ReadonlyMap<string, string> = new Map([
  ['qq_rz', icQqrz],
  ['bd_rz', icGuan],
  ['bd_pj', icBaidu],
  ['qiang', icBanded],
  ['dyjc', icDouyin],
  ['ymly', icTuijian],
]);

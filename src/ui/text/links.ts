import { openAddress, openWebPage } from '#/navigation/open';
import { fixedPriceMarkupOpen } from '#/pages/agents/routes';
import { bidSettings } from '#/pages/bids/routes';
import { recharge } from '#/pages/funds/routes';
import { registrantChange, registrantTemplateAdd } from '#/pages/registrants/routes';
import { renewDomain } from '#/pages/renewal/routes';

/** Pages of the registrar's site that the app has too, as the server's texts name them. */
const OWN_PAGES: readonly (readonly [link: RegExp, path: string])[] = [
  [/^\/user\/#\/ym_mbguohu$/, registrantChange.path],
  [/^\/user\/#\/agent_13$/, fixedPriceMarkupOpen.path],
  [/^\/user\/#\/qiang_set$/, bidSettings.path],
  [/^chongzhi$|user\/#\/chong/, recharge.path],
  [/\/user\/#\/xufei\/ymlb/, renewDomain.path],
  [/\/user\/#\/ym_mbadd/, registrantTemplateAdd.path],
];

/** Opens what a text leads to: a page of the app, by its path or by that of its like on the site; or one of the web. */
export function followLink(address: string): Promise<unknown> {
  if (address.startsWith('/app/')) return openAddress(address);
  const path = OWN_PAGES.find(([pattern]) => pattern.test(address))?.[1];
  if (!path) return openWebPage(address);
  const domains = path === renewDomain.path && /ymlb=([^&]+)/.exec(address)?.[1];
  return openAddress(domains ? `${path}?data=${encodeURIComponent(domains)}` : path);
}

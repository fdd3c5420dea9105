import { openAddress, openWebPage } from '#/navigation/open';
import { fixedPriceMarkupOpen } from '#/pages/agents/routes';
import { bidSettings } from '#/pages/bids/routes';
import { recharge } from '#/pages/funds/routes';
import { registrantChange, registrantTemplateAdd } from '#/pages/registrants/routes';
import { renewDomain } from '#/pages/renewal/routes';

/**
 * Pages of the registrar's website that the app has too, with their paths in the app. The server's texts link to the
 * website.
 */
const OWN_PAGES: readonly (readonly [link: RegExp, path: string])[] = [
  [/^\/user\/#\/ym_mbguohu$/, registrantChange.path],
  [/^\/user\/#\/agent_13$/, fixedPriceMarkupOpen.path],
  [/^\/user\/#\/qiang_set$/, bidSettings.path],
  [/^chongzhi$|user\/#\/chong/, recharge.path],
  [/\/user\/#\/xufei\/ymlb/, renewDomain.path],
  [/\/user\/#\/ym_mbadd/, registrantTemplateAdd.path],
];

/**
 * Opens a link from a text. Links to pages of the app, or to website pages that the app has too, open in the app. Other
 * links open as a web page.
 */
export function followLink(address: string): Promise<unknown> {
  if (address.startsWith('/app/')) return openAddress(address);
  const path = OWN_PAGES.find(([pattern]) => pattern.test(address))?.[1];
  if (!path) return openWebPage(address);
  const domains = path === renewDomain.path && /ymlb=([^&]+)/.exec(address)?.[1];
  return openAddress(domains ? `${path}?data=${encodeURIComponent(domains)}` : path);
}

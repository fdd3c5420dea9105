import { expect, test } from 'vitest';
import { readSettings } from '../../host/settings';
import { loadLanguage } from './i18n';
import { loadSettings } from './settings';
import { domainOverviewLink, domainWhoIsLink, webLink } from './web_links';

const use = (brand: string) =>
  loadSettings({ ...readSettings(brand), API_URL: 'https://a.example/', HISTORY_URL: 'https://h.example/' });

test('webLink() returns the address of a web page for the current brand and language', async () => {
  use('korvan');
  expect(webLink('userServiceProtocolLink')).toBe('https://a.example/wap/yhfw.html');
  use('sorvi');
  await loadLanguage('zh-HK');
  expect(webLink('userServiceProtocolLink')).toBe('https://a.example/waphk/yhfw.html?lang=zh-HK');
  expect(webLink('realNameProtocolLink')).toMatch(/=zh-HK$/);
  await loadLanguage('zh-CN');
  expect(webLink('realNameProtocolLink')).toMatch(/=zh-CN$/);
});

test("a domain in a link can't change the other parts of the link", () => {
  expect(domainWhoIsLink('../a?b#国.cn')).toBe('https://a.example/whois/..%2Fa%3Fb%23%E5%9B%BD.cn');
  expect(domainOverviewLink('a&b=c')).toBe('https://h.example/overview?kvapp=1&domain=a%26b%3Dc');
  expect(domainOverviewLink()).toBe('https://h.example/overview?kvapp=1');
});

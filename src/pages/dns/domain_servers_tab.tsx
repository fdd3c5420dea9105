/*
 * Shows the name servers of one domain and their state, and opens the page that changes them. Both
 * the rows and the arguments for that page come from `detail`, which is the single source of the
 * tab. The button stays disabled until `detail` has a value, so the edit page isn't opened without
 * the current name servers.
 */
import { serversOf } from '#/api/dns/servers';
import { loadDomainDetail } from '#/api/domain/detail';
import { t, tServer } from '#/base/i18n';
import { removeHtmlTags } from '#/base/plain_text';
import { page, PageLogic } from '#/navigation';
import { Resource } from '#/state';
import { Button, Card, Footer, FormRow, ResourceView, Tag, Text } from '#/ui';
import { nameServerSetEdit } from './routes';

/** The tab gets the domain name as its argument. */
export class DomainServersLogic extends PageLogic<string> {
  readonly detail = new Resource({
    load: (options) => loadDomainDetail(this.args, options),
    reloadOnShow: true, // the user may have changed the name servers on another page
  });

  /**
   * Computed from `detail` at each read, so it follows a reload without a copy to keep in step.
   */
  get servers(): readonly string[] {
    return serversOf({ dns: this.detail.value?.ymdns ?? '' });
  }

  /**
   * Doesn't reload after the edit page, because `reloadOnShow` takes care of that. The edit page
   * looks for a saved set named `[currentDns]` and, if there is none, fills in `dnsList`.
   */
  async change(): Promise<void> {
    const { servers: dnsList, detail } = this;
    const currentDns = detail.value?.dns_hao ?? '';
    await this.open(nameServerSetEdit, { isEdit: true, domain: this.args, currentDns, dnsList });
  }
}

export default page(DomainServersLogic, function DomainServersTab({ logic }) {
  return (
    <>
      <ResourceView of={logic.detail}>
        {({ dnszt, dnszt_txt }) => (
          <Card>
            {logic.servers.map((server, at) => (
              <FormRow key={at} label={`DNS${at + 1}`}>
                <Text font="names" ellipsis>
                  {server}
                </Text>
              </FormRow>
            ))}
            <FormRow label={t('状态')}>
              {logic.servers.length === 0 ? (
                <Tag tone="link">--</Tag>
              ) : (
                <Tag tone={dnszt === 0 ? 'success' : 'link'}>{tServer(plainState(dnszt_txt)) || '--'}</Tag>
              )}
            </FormRow>
          </Card>
        )}
      </ResourceView>
      <Footer>
        <Button wide onTap={() => logic.change()} disabled={!logic.detail.value}>
          {t('修改DNS')}
        </Button>
      </Footer>
    </>
  );
});

/**
 * Trims last, because replacing "&nbsp;" can leave spaces at the ends: "<b>OK</b>&nbsp;" becomes
 * "OK". Markup without text becomes empty, and the caller then falls back to "--".
 */
const plainState = (html: string): string => removeHtmlTags(html).replaceAll('&nbsp;', ' ').trim();

import { serversOf } from '#/api/dns/servers';
import { loadDomainDetail } from '#/api/domain/detail';
import { removeHtmlTags } from '#/base/plain_text';
import { hkString, t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { Loaded } from '#/state';
import { Bottom, Button, Card, FormRow, LoadedView, Tag, Text } from '#/ui';
import { nameServerSetEdit } from './routes';

/** For the domain of this name. */
export class DomainServersLogic extends PageLogic<string> {
  readonly detail = new Loaded({
    load: (manner) => loadDomainDetail(this.args, manner),
    freshFor: 0, // the page that changes them opens from here
  });

  get servers(): readonly string[] {
    return serversOf({ dns: this.detail.value?.ymdns ?? '' });
  }

  async change(): Promise<void> {
    const { servers: dnsList, detail } = this;
    const currentDns = detail.value?.dns_hao ?? '';
    await this.own(open)(nameServerSetEdit, { isEdit: true, domain: this.args, currentDns, dnsList });
  }
}

export default page(DomainServersLogic, function DomainServersTab({ logic }) {
  return (
    <>
      <LoadedView of={logic.detail}>
        {({ dnszt, dnszt_txt }) => (
          <Card>
            {logic.servers.map((server, at) => (
              <FormRow key={at} name={`DNS${at + 1}`}>
                <Text face="names" short>
                  {server}
                </Text>
              </FormRow>
            ))}
            <FormRow name={t('状态')}>
              {logic.servers.length === 0 ? (
                <Tag tone="link">--</Tag>
              ) : (
                <Tag tone={dnszt === 0 ? 'success' : 'link'}>{hkString(plainState(dnszt_txt)) || '--'}</Tag>
              )}
            </FormRow>
          </Card>
        )}
      </LoadedView>
      <Bottom>
        <Button wide onTap={() => logic.change()} disabled={!logic.detail.value}>
          {t('修改DNS')}
        </Button>
      </Bottom>
    </>
  );
});

const plainState = (html: string): string => removeHtmlTags(html).replaceAll('&nbsp;', ' ').trim();

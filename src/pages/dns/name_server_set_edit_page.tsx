import { getNameServerChoices, saveNameServerSet, serversOf, setNameServers } from '#/api/dns/servers';
import { t, tServer } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { action, Resource, state, Validator } from '#/state';
import { Button, Card, ChoiceRow, Column, Field, FieldRow, FormPage, FormRow, showAnswer, toast } from '#/ui';
import type { NameServerSetEditParams } from './params';
import { nameServerSetList } from './routes';

const MOST = 6;
const EMPTY = ['', ''];
/** The choice for name servers that don't belong to a saved set. */
const OWN = '自定义';

interface ServerSet {
  /** The name of the set, which identifies it. */
  readonly value: string;
  readonly label: string;
  readonly servers: readonly string[];
}

/** Adds a set of name servers to the account. With `isEdit`, changes the name servers of one domain. */
export class NameServerSetEditLogic extends PageLogic<NameServerSetEditParams | undefined> {
  readonly isEdit = this.args?.isEdit === true;
  @state accessor servers: readonly string[] = EMPTY;
  @state accessor remark = '';
  /** The name of the selected set. Undefined until the sets are loaded. */
  @state accessor chosen: string | undefined = undefined;
  readonly sets = new Resource<readonly ServerSet[]>({
    load: async (options) => {
      const named = (await getNameServerChoices.with(options)()).map(({ label, value }) => ({
        value: label,
        label: tServer(label),
        servers: serversOf({ dns: value }),
      }));
      if (this.chosen === undefined) this.begin(named);
      return [...named, { value: OWN, label: t(OWN), servers: EMPTY }];
    },
  });
  readonly rules = new Validator<string>(
    Object.fromEntries(
      Array.from({ length: MOST }, (_, at) => [
        `server ${at}`,
        () => this.servers[at]?.trim() === '' && t('请输入DNS{number}', { number: at + 1 }),
      ]),
    ),
  );

  /**
   * Whether the user can type the name servers: in a new set, or with the choice `OWN`. If the user selects a saved set
   * for a domain, its name servers can't be edited.
   */
  get canEditDnsRows(): boolean {
    return !this.isEdit || this.chosen === OWN;
  }

  /** Fills in the current name servers of the domain. */
  private begin(sets: readonly ServerSet[]): void {
    const { currentDns = '', dnsList = [] } = this.args ?? {};
    const set = sets.find(({ value }) => value === `[${currentDns}]`);
    this.chosen = set?.value ?? OWN;
    this.servers = set?.servers ?? (dnsList.length > 1 ? dnsList : [dnsList[0] ?? '', '']);
  }

  take(name: string): void {
    if (name === this.chosen) return; // keeps the typed name servers
    this.chosen = name;
    this.servers = this.sets.value?.find(({ value }) => value === name)?.servers ?? EMPTY;
  }

  type(at: number, server: string): void {
    this.servers = this.servers.with(at, server);
  }

  addRow(): void {
    if (this.servers.length >= MOST) return toast(t('最多不能超过6个！'));
    this.servers = [...this.servers, ''];
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    if (this.isEdit) {
      showAnswer(await this.whileOpen(setNameServers)(this.args?.domain ?? '', this.servers.join(',')));
      return this.close();
    }
    showAnswer(await this.whileOpen(saveNameServerSet)(this.servers, this.remark));
    return this.replace(nameServerSetList);
  }
}

export default page(NameServerSetEditLogic, function NameServerSetEditPage({ logic }) {
  const { isEdit, servers, sets, canEditDnsRows } = logic;
  return (
    <FormPage
      title={isEdit ? t('修改DNS') : t('添加DNS')}
      action={isEdit ? undefined : { text: t('DNS管理'), onTap: () => open(nameServerSetList) }}
      submit={{ text: t('确定'), onTap: () => logic.submit(), disabled: isEdit && !sets.value }}
    >
      <Card>
        {isEdit && (
          <ChoiceRow
            label={t('快速选择')}
            choices={sets}
            value={logic.chosen}
            onChoose={(name) => logic.take(name)}
          />
        )}
        {servers.map((server, at) => (
          <FormRow
            key={at}
            label={t('DNS服务器{number}', { number: at + 1 })}
            error={logic.rules.error(`server ${at}`)}
          >
            <Field
              variant="bare"
              align="end"
              kind="domain"
              value={server}
              onInput={(text) => logic.type(at, text)}
              placeholder={t('请输入增加的DNS')}
              disabled={!canEditDnsRows}
            />
          </FormRow>
        ))}
        {!isEdit && (
          <FieldRow of={logic} field="remark" kind="text" label={t('备注')} placeholder={t('方便以后查询')} />
        )}
      </Card>
      {canEditDnsRows && (
        <Column padding={12}>
          <Button variant="dashed" onTap={() => logic.addRow()}>
            {t('添加一行')}
          </Button>
        </Column>
      )}
    </FormPage>
  );
});

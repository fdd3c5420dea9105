/*
 * Lists the payout accounts and lets the user search, filter, delete or edit them. `accounts`
 * holds both the rows and the query: `search` and `filter` each ask in a dialog and pass the
 * result to `accounts.refine`, and the page reads the query back to fill the search box. `config`
 * is loaded separately and supplies the filter choices. Each card offers at most one action,
 * chosen by the account's state, and leads back to `edit` or `remove` in the logic.
 */
import { useState } from 'preact/hooks';
import {
  type BankAccount,
  type BankAccountQuery,
  currencyText,
  deleteBankAccount,
  getBankAccountForm,
  getBankAccounts,
} from '#/api/settlement/bank_accounts';
import { t, tChoice, tServer } from '#/base/i18n';
import type { Choice } from '#/base/record';
import { page, PageLogic } from '#/navigation';
import { action, PagedList, Resource, withAllChoice } from '#/state';
import {
  askFilter,
  Button,
  Column,
  confirmAndSend,
  Field,
  type FilterMemory,
  HelpButton,
  Icon,
  List,
  ListHeader,
  Page,
  RecordCard,
  Row,
  SearchBox,
  showAlert,
  showSheet,
  type TagTone,
  Text,
  useAutoLoad,
} from '#/ui';
import { iconDelete, iconFilter } from '#/ui/pictures';
import { bankAccountEdit } from './routes';

/** The text and the colour of an account's state `zt`. */
const STATES: Readonly<Record<string, { readonly text: string; readonly tone?: TagTone }>> = {
  0: { text: '待审核', tone: 'warning' },
  1: { text: '审核成功', tone: 'success' },
  2: { text: '审核失败', tone: 'error' },
  3: { text: '待补充' },
};
/**
 * Stands in for the server's list of states in the filter if that list is empty. The first entry
 * is { value: '0', label: '待审核' }; the label is translated later, in `filter`.
 */
const OWN_STATES = Object.entries(STATES).map(([value, { text }]) => ({ value, label: text }));

type Filter = Pick<BankAccountQuery, 'yhlx' | 'yhbz' | 'zt'>;
/**
 * No filter chosen: the start of the list's query and also what the filter dialog resets to.
 */
const ANY: Filter = { yhlx: '', yhbz: '', zt: '' };

/** The search fields: `id` is the id of a row in this list, and `yhhm` the number of the bank account. */
type Words = Pick<BankAccountQuery, 'id' | 'yhhm'>;

export class BankAccountListLogic extends PageLogic {
  /**
   * The query starts with every filter and search field as an empty string, so `Search` gets
   * strings that it can trim and the title can simply drop the empty ones.
   */
  readonly accounts = new PagedList({
    load: getBankAccounts,
    key: ({ id }) => id,
    itemName: '收款信息',
    query: { ...ANY, id: '', yhhm: '' },
  });
  /** The filter choices. */
  readonly config = new Resource({ load: getBankAccountForm });
  /**
   * `filter` overwrites the value before each dialog, so `ANY` only satisfies the type until then.
   */
  private readonly memory: FilterMemory<Filter> = { value: ANY };

  @action async search(): Promise<void> {
    const words = await this.whileOpen(showSheet)<Words>(
      t('搜索收款信息'),
      (close) => <Search value={this.accounts.query} onSearch={close} />,
      { height: '80vh' },
    );
    // Two empty strings still make an object, which is truthy. So searching with cleared fields
    // does reach the list and lifts the earlier search; only a sheet closed without a result
    // changes nothing.
    if (words) await this.accounts.refine(words);
  }

  @action async filter(): Promise<void> {
    // Waits for the choices if the user taps the filter before the page's own load has finished.
    const config = await this.config.getOrLoad();
    const named = (all: string, choices: readonly Choice[]) => withAllChoice(all, choices).map(tChoice);
    const { js_ztlx: kinds, js_yhkbz: currencies, js_yhkzt: states } = config;
    // The dialog starts with the current filter of the list, without changes that the user hasn't applied.
    this.memory.value = this.accounts.query;
    // `empty` keeps the search words and blanks only the filter fields, so a reset doesn't undo a
    // search. A query with id '12', `yhlx` '2' and `zt` '1' becomes id '12' with both filters ''.
    const filter = await this.whileOpen(askFilter)<Filter>({
      memory: this.memory,
      empty: { ...this.accounts.query, ...ANY },
      parts: [
        { title: t('主体类型'), field: 'yhlx', choices: named(t('主体类型'), kinds) },
        { title: t('收款币种'), field: 'yhbz', choices: named(t('收款币种'), currencies) },
        { title: t('状态'), field: 'zt', choices: named(t('状态'), states.length > 0 ? states : OWN_STATES) },
      ],
    });
    if (filter) await this.accounts.refine(filter);
  }

  /** With "bc" the user adds missing files, with "ct" they submit a rejected account again. */
  @action async edit({ id }: BankAccount, mode: 'bc' | 'ct'): Promise<void> {
    // The list is refreshed only if the edit page hands back a truthy result, so leaving it
    // without one costs no request.
    if (await this.open(bankAccountEdit, { id, mode, source: 'bank_list' })) await this.accounts.refresh();
  }

  /**
   * The delete request is passed as a function, because calling it here would send it before the
   * user has answered.
   */
  @action async remove({ id }: BankAccount): Promise<void> {
    await this.whileOpen(confirmAndSend)(
      t('确定删除该收款信息吗？'),
      () => this.whileOpen(deleteBankAccount)(id),
      this.accounts,
    );
  }
}

/** The bank accounts for payouts, including those that are not approved. */
export default page(BankAccountListLogic, function BankAccountListPage({ logic }) {
  const { accounts, config } = logic;
  // The search box joins the words that are set: '12' and '345' show as "12/345", and '12' alone
  // as "12" without a slash.
  const { id, yhhm } = accounts.query;
  useAutoLoad(config);
  return (
    <Page
      title={
        <SearchBox
          text={[id, yhhm].filter(Boolean).join('/')}
          placeholder={t('输入查询的编号/收款账号')}
          onTap={() => logic.search()}
        />
      }
      action={{ text: t('筛选'), picture: iconFilter, onTap: () => logic.filter() }}
    >
      <ListHeader of={accounts} />
      <List of={accounts} row={(account) => <AccountCard account={account} logic={logic} />} />
    </Page>
  );
});

interface AccountCardProps {
  readonly account: BankAccount;
  readonly logic: BankAccountListLogic;
}

function AccountCard({ account, logic }: AccountCardProps) {
  const { id, xm, yhlx, yhlxtxt, yhzhhm, tjsj, clsj, zt, zttxt, sm } = account;
  // An unknown `zt` gives '--' without a tone. The server's own text `zttxt` takes precedence over
  // this one, and state 3, which has no tone either, is drawn in the 'content' tone.
  const { text = '--', tone } = STATES[zt] ?? {};
  // Either the code or the text is enough to count as a company. Everything else gets the look of
  // a person, though the tag still prefers the server's text.
  const isCompany = yhlx === '2' || yhlxtxt === '企业';
  // Holds the explanation itself, not just a flag, and only for states 2 and 3. With an empty `sm`
  // it is falsy, so the help button is left out.
  const why = ['2', '3'].includes(zt) && sm;
  return (
    <RecordCard
      title={xm || '--'}
      tag={{
        text: tServer(yhlxtxt) || (isCompany ? t('企业') : t('个人')),
        tone: isCompany ? 'link' : 'warning',
      }}
      state={
        <Row gap={4}>
          <Text tone={tone ?? 'content'}>{tServer(zttxt) || t(text)}</Text>
          {why && (
            <HelpButton
              label={t('审核说明')}
              onTap={() => showAlert(tServer(why), { title: t('审核说明'), ok: t('好的，我已知晓') })}
            />
          )}
        </Row>
      }
      facts={[
        { name: t('编号'), value: id },
        { name: t('收款币种'), value: tServer(currencyText(account)) || '--' },
        { name: t('收款账号'), value: yhzhhm || '--', wide: true },
        { name: t('提交时间'), value: tjsj || '--', wide: true },
        { name: t('处理时间'), value: clsj || '--', wide: true },
      ]}
      actions={[
        zt === '0' && { text: t('删除'), onTap: () => logic.remove(account) },
        zt === '2' && { text: t('重提'), onTap: () => logic.edit(account, 'ct') },
        zt === '3' && { text: t('补充'), onTap: () => logic.edit(account, 'bc') },
      ]}
    />
  );
}

interface SearchProps {
  readonly value: Words;
  readonly onSearch: (words: Words) => void;
}

/**
 * The typed text stays in this component until `onSearch` is called, so closing the sheet
 * otherwise leaves the list's query as it was. Enter in either field searches with both.
 */
function Search({ value, onSearch }: SearchProps) {
  const [id, setId] = useState(value.id);
  const [yhhm, setAccount] = useState(value.yhhm);
  const search = () => onSearch({ id: id.trim(), yhhm: yhhm.trim() });
  // Only empties the inputs. The list keeps its query until the user searches.
  const clear = () => {
    setId('');
    setAccount('');
  };
  return (
    <Column gap={16} padding={16}>
      <Column gap={8}>
        <Text bold>{t('编号')}</Text>
        <Field
          kind="code"
          value={id}
          onInput={setId}
          placeholder={t('可根据编号查询')}
          onEnter={search}
          enter="search"
          autoFocus
        />
      </Column>
      <Column gap={8}>
        <Text bold>{t('收款账号')}</Text>
        <Field
          kind="code"
          value={yhhm}
          onInput={setAccount}
          placeholder={t('可根据收款账号查询')}
          onEnter={search}
          enter="search"
        />
      </Column>
      <Row justify="space-between">
        <Button variant="link" onTap={clear}>
          <Icon of={iconDelete} color="var(--link)" /> {t('清空记录')}
        </Button>
        <Button onTap={search}>{t('搜索')}</Button>
      </Row>
    </Column>
  );
}

import { deleteTicket, getTicketChoices, getTickets, type Ticket, toggleTicketSecrecy } from '#/api/help';
import { checkNotProtected } from '#/api/security/protection';
import { t, tChoice, tServer } from '#/base/i18n';
import { goBackTo, page, PageLogic } from '#/navigation';
import { action, PagedList, reloadIfUnknown, Resource } from '#/state';
import {
  askFilter,
  Button,
  confirmAndSend,
  type DateRange,
  List,
  ListSearch,
  Page,
  RecordCard,
  showConfirm,
  useAutoLoad,
} from '#/ui';
import { iconFilter } from '#/ui/pictures';
import { ticketAdd, ticketDetails } from './routes';
import { listedTicketTone } from './ticket_tone';

interface Query {
  readonly words: string;
  readonly zt: string;
  readonly lx: string;
  readonly created: DateRange;
}
const ALL = { zt: '', lx: '', created: {} } as const;

/** The periods that the filter offers, in days. */
const SPANS = { 近一个月: 30, 近三个月: 90, 近半年: 180, 近一年: 365 } as const;

export class TicketListLogic extends PageLogic {
  readonly tickets = new PagedList<Ticket, Query>({
    load: (paging, { words, zt, lx, created }, options) =>
      getTickets.with(options)(paging, { words, zt, lx, from: created.start, to: created.end }),
    key: ({ id }) => id,
    query: { words: '', ...ALL },
  });
  readonly filter = new Resource({ load: getTicketChoices });
  private readonly memory = { value: ALL as Omit<Query, 'words'> };

  async narrow(): Promise<void> {
    const { zt, lx } = await this.filter.getOrLoad();
    const wanted = await this.whileOpen(askFilter)<Omit<Query, 'words'>>({
      memory: this.memory,
      empty: ALL,
      parts: [
        { title: t('处理状态'), field: 'zt', choices: zt.map(tChoice) },
        { title: t('工单类型'), field: 'lx', choices: lx.map(tChoice) },
        { title: t('时间筛选'), field: 'created', range: 'days', spans: SPANS },
      ],
    });
    if (wanted) await this.tickets.refine(wanted);
  }

  /** Some tickets can be read only while the operation protection is lifted. */
  async openTicket({ id, jiami }: Ticket): Promise<void> {
    if (jiami === 0) await this.whileOpen(checkNotProtected)();
    await this.open(ticketDetails, id);
    await this.tickets.refresh();
  }

  @action async protect(ticket: Ticket): Promise<void> {
    const question =
      ticket.jiami === 0
        ? t('您是否确定当前工单设置为不需要解除操作保护也可以查看？')
        : t('您是否确定当前工单设置为解除操作保护后才能查看？');
    if (!(await this.whileOpen(showConfirm)(question))) return;
    await reloadIfUnknown(this.whileOpen(toggleTicketSecrecy)(ticket), () => this.tickets.refresh());
    await this.tickets.refresh();
  }

  @action async delete({ id }: Ticket): Promise<void> {
    await this.whileOpen(confirmAndSend)(
      t('您是否确定删除当前工单，删除后无法恢复？'),
      () => this.whileOpen(deleteTicket)(id),
      this.tickets,
    );
  }
}

export default page(TicketListLogic, function TicketListPage({ logic }) {
  useAutoLoad(logic.filter);
  return (
    <Page
      title={
        <ListSearch
          of={logic.tickets}
          field="words"
          placeholder={t('请输入查询的标题')}
          question={{ title: t('搜索'), kind: 'text' }}
        />
      }
      action={{ text: t('筛选'), picture: iconFilter, onTap: () => logic.narrow() }}
      bottom={
        <Button wide onTap={() => goBackTo(ticketAdd)}>
          {t('新建工单')}
        </Button>
      }
    >
      <List of={logic.tickets} row={(ticket) => <TicketCard of={ticket} logic={logic} />} />
    </Page>
  );
});

interface TicketCardProps {
  readonly of: Ticket;
  readonly logic: TicketListLogic;
}

const TicketCard = ({ of: ticket, logic }: TicketCardProps) => (
  <RecordCard
    title={ticket.bt}
    state={{ text: tServer(ticket.zt_txt), tone: listedTicketTone(ticket.zt) }}
    facts={[
      { name: t('更新时间'), value: ticket.gxsj, wide: true },
      { name: t('工单类型'), value: tServer(ticket.lx), wide: true },
    ]}
    actions={[
      ['3', '4'].includes(ticket.zt) && { text: t('删除'), onTap: () => logic.delete(ticket) },
      { text: ticket.jiami === 1 ? t('加密') : t('解密'), onTap: () => logic.protect(ticket) },
    ]}
    onTap={() => logic.openTicket(ticket)}
  />
);

import {
  getHallMessages,
  getHallPhrases,
  getHallVisitors,
  HALL,
  type HallMessage,
  HallMessageAnswer,
  type HallVisitors,
  leaveHall,
  sayInHall,
} from '#/api/auctions/hall';
import { getHallRankings, type RankingPlace } from '#/api/auctions/ranking';
import { Debounce } from '#/base/debounce';
import { isSameDomain } from '#/base/domain_names';
import type { JsonObject } from '#/base/record';
import { sleep } from '#/base/sleep';
import { SocketEvent } from '#/base/topics';
import { PageLogic } from '#/navigation';
import { action, Resource, state, watch } from '#/state';
import { knownAccounts } from '#/storage';
import { HallFeed } from './hall_feed';

const COUNT_MS = 30_000;
const RECOMMEND_MS = 120_000;
const RECOMMENDED_MS = 3000;
const WON_MS = 5000;
const MOST_WON = 3;

/**
 * The value of `debiao` in a message about an auction that was just won. This message is shown as a notice for a few
 * seconds, not in the chat.
 */
const WON = 1;

export class AuctionHallLogic extends PageLogic {
  readonly rankings = new Resource({ load: getHallRankings });
  readonly feed = new HallFeed(({ uid }) => uid === this.userId, this.closeSignal);
  /** The phrases that the user can send. Other text isn't possible. */
  @state accessor phrases: readonly string[] = [];
  @state accessor phrase = '';
  /** The visitors of the hall. If a request fails, the previous value stays. Undefined until the first reply. */
  @state accessor online: HallVisitors | undefined = undefined;
  /** The notices about auctions that were won in the last seconds. */
  @state accessor won: readonly HallMessage[] = [];
  @state accessor recommended: RankingPlace | undefined = undefined;
  private userId: string | undefined;
  private readonly celebrated = new Debounce(WON_MS, this.closeSignal);

  override onOpen(): void {
    SocketEvent.bidHallMessage.subscribe((message) => this.hear(message), this.closeSignal);
    SocketEvent.connected.subscribe(() => {
      void this.join();
      void this.count();
    }, this.closeSignal);
    this.closeSignal.addEventListener('abort', () => void leaveHall());
    watch(
      () => this.rankings.value?.cnxh,
      (domains) => void this.recommend(domains ?? []),
      this.closeSignal,
    );
    this.every(COUNT_MS, () => Promise.all([this.join(), this.count()]));
  }

  /**
   * Loads the phrases and the chat history if they are still missing. Called again and again, because the first call
   * may come before the socket is connected.
   */
  @action async join(): Promise<void> {
    this.userId ??= (await knownAccounts.getCurrentAccount())?.user_id;
    if (this.phrases.length === 0) this.phrases = (await getHallPhrases()).data;
    if (this.feed.hasHistory) return;
    const { code, data } = await this.whileOpen(getHallMessages)();
    // Code 0 means that no reply came, perhaps because the socket isn't connected yet. The next call of `join()` then
    // tries again. But if new messages have already arrived, the chat starts without its history. It also starts
    // without a history if the server refuses.
    if (code !== 0 || this.feed.hasHeard) this.feed.begin(code === 1 ? data : []);
  }

  async send(phrase = this.phrase): Promise<void> {
    this.phrase = phrase;
    if (!phrase) return;
    const reply = sayInHall(phrase).then(({ code, data }) => (code === 1 && data) || undefined);
    await this.feed.say(reply);
  }

  private async count(): Promise<void> {
    const { code, data } = await getHallVisitors();
    if (code === 1 && data) this.online = data;
  }

  private hear(message: JsonObject): void {
    const { data: notice } = HallMessageAnswer.parse(message);
    if (!notice || (notice.rid && notice.rid !== HALL.rid)) return;
    if (notice.debiao !== WON) return this.feed.hear(notice);
    const domain = notice.nr?.ym ?? '';
    const isKnown = this.won.some(({ nr }) => isSameDomain(nr?.ym ?? '', domain));
    if (!isKnown) this.won = [...this.won, notice].slice(-MOST_WON);
    this.celebrated.run(() => {
      this.won = [];
    });
  }

  /** Shows the recommended domains one after another, each for a few seconds. */
  private async recommend(domains: readonly RankingPlace[]): Promise<void> {
    for (const domain of domains) {
      this.recommended = domain;
      await sleep(RECOMMENDED_MS, this.closeSignal);
      this.recommended = undefined;
      await sleep(RECOMMEND_MS - RECOMMENDED_MS, this.closeSignal);
      if (this.closeSignal.aborted) return;
    }
  }
}

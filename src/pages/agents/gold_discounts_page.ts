import { openWebPage, page, PageLogic } from '#/navigation';

class GoldDiscountsLogic extends PageLogic {
  override onOpen(): void {
    void this.whileOpen(openWebPage)('user/#/agent_3');
    this.close();
  }
}

/** Opens the web page about the discounts for gold members, and closes itself. */
export default page(GoldDiscountsLogic, function GoldDiscountsPage() {
  return null;
});

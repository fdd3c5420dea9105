import { openWebPage, page, PageLogic } from '#/navigation';

class GoldDiscountsLogic extends PageLogic {
  override onOpen(): void {
    void this.whileOpen(openWebPage)('user/#/agent_3');
    this.close();
  }
}

/** Has no view: it only opens the web page about the discounts for gold members, and closes at once. */
export default page(GoldDiscountsLogic, function GoldDiscountsPage() {
  return null;
});

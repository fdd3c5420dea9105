import { openWebPage, page, PageLogic } from '#/navigation';

class GoldDiscountsLogic extends PageLogic {
  override onOpen(): void {
    void this.whileOpen(openWebPage)('user/#/agent_3');
    this.close();
  }
}

/** The discounts of gold members are explained on the registrar's web site. */
export default page(GoldDiscountsLogic, function GoldDiscountsPage() {
  return null;
});

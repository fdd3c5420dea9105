/** An empty tap handler, for scenes that only show how a control looks. */
export const nothing = () => undefined;

/**
 * Keeps a value for each account, or for any other object. `make` creates the value when it is first needed.
 * Each area of the endpoints keeps its own data this way, so that `World` doesn't have to know the areas. Data that two
 * accounts share, such as a push between them, belongs to the world.
 *
 *     const renewalsOf = lazyState((): Renewal[] => []);
 *     renewalsOf(account).push(renewal);
 */
export function lazyState<Owner extends object, Own>(make: (owner: Owner) => Own): (owner: Owner) => Own {
  const all = new WeakMap<Owner, Own>();
  return (owner) => {
    const own = all.get(owner) ?? make(owner);
    all.set(owner, own);
    return own;
  };
}

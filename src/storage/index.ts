export * as BuyListDao from './buy_list_dao';
export * as LoginUidDao from './login_uid_dao';
export * as LoginUserDao from './login_user_dao';
export * from './language_service';
export * from './preferences';
export { importOldAccounts } from './old_accounts';
export { rememberedCredential } from './secrets';

/*
 * Pairs the abstract permission service with a factory for its implementation, using default
 * parts.
 */
import { AppPermissionService } from './app_permission_service'
import { PermissionHandlerAppPermissionService } from './permission_handler_app_permission_service'

export const appPermissions = {
  type: AppPermissionService,
  create: () => new PermissionHandlerAppPermissionService(),
}

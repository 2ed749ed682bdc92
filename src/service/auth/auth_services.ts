import { DefaultThirdPartyLoginGateway, ThirdPartyLoginGateway } from './third_party_login_gateway'
import { YidunOneClickGateway } from './yidun_one_click_gateway'
import { YidunOneClickManager } from './yidun_one_click_manager'

export const thirdPartyLogin = {
  type: ThirdPartyLoginGateway,
  create: () => new DefaultThirdPartyLoginGateway(),
}

export const oneClickLogin = { type: YidunOneClickGateway, create: () => new YidunOneClickManager() }

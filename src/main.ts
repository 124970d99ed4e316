import App from '@/app/App.vue'
import { createClient } from '@/app/createClient'
import { router } from '@/app/navigation'

createClient(App).use(router).mount('#root')
